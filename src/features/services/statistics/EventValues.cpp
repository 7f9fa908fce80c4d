/*
 * Turns event parameters into lists of keys and values, naming the unnamed ones by position and
 * refusing a key that is already there.
 */
#include "services/statistics/EventValues.h"

#include <algorithm>
#include <array>
#include <stdexcept>

namespace Tolvar::SDK {

Value EventValues::Typed(const StatParameter& parameter) {
    if (parameter.GetKind() == StatParameter::Kind::Long) return parameter.AsLong();
    if (parameter.GetKind() == StatParameter::Kind::Double) return parameter.AsDouble();
    return parameter.Value;
}

// Named parameters count towards the position too. Four unnamed ones become "value", "source",
// "parameter_0" and "parameter_1".
std::string EventValues::NameAt(const StatParameters& parameters, size_t position) {
    static constexpr std::array ParameterNames{"value", "source"};
    if (parameters[position].HasName()) return parameters[position].Name;
    if (position < ParameterNames.size()) return ParameterNames[position];
    return "parameter_" + std::to_string(position - ParameterNames.size());
}

bool EventValues::Has(const SdkValues& values, std::string_view key) {
    return std::ranges::any_of(values, [&](const auto& entry) { return entry.first == key; });
}

void EventValues::AddUnique(SdkValues& values, std::string key, Value value) {
    // Checked before the append, so the refused entry leaves the list as it was. Entries that
    // AddTexts appended earlier stay in it.
    if (Has(values, key)) throw std::invalid_argument("The event has two parameters named " + key);
    values.emplace_back(std::move(key), std::move(value));
}

void EventValues::AddTexts(SdkValues& values, const StatParameters& parameters) {
    // The test comes before the decrement, so the unsigned index stops after 0 and an empty list
    // is skipped.
    for (size_t i = parameters.size(); i-- > 0;) {
        const StatParameter& parameter = parameters[i];
        AddUnique(values, parameter.HasName() ? parameter.Name : "PARAM" + std::to_string(i), parameter.Value);
    }
}

}  // namespace Tolvar::SDK
