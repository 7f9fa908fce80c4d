/*
 * Converts observable values to and from the other types that bindings ask for. Text that can't be
 * parsed leaves a flag or number unchanged.
 */
#include "gui/binding/BDValues.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "core/data/NumberShortener.h"
#include "engine/objects/Object.h"
#include "engine/text/NumberText.h"

namespace Tolvar::SDK {

void BDBool::SetValue(bool newValue) {
    if (newValue != Value()) BindingDataType::SetValue(newValue);
}

void BDBool::Write(const std::string& text) {
    if (const std::optional<bool> flag = Engine::Value(text).TryTo<bool>()) SetValue(*flag);
}

void BDNumber::Read(int& result) const {
    // NaN and out-of-range doubles have no defined cast to int, so they are handled first: 3e9
    // gives 2147483647, and -2.7 gives -2.
    result = std::isnan(Value()) ? 0 : static_cast<int>(std::clamp<double>(Value(), INT_MIN, INT_MAX));
}

void BDNumber::Read(std::string& result) const { result = ToStringShortened(Value()); }

void BDNumber::Write(const std::string& text) {
    if (const std::optional<double> number = ParseGroupedDouble(text)) SetValue(*number);
}

void BDString::SetValue(std::string text) {
    // Set first, so that listeners called by the base already get the text from Boxed.
    isSet = true;
    BindingDataType::SetValue(std::move(text));
}

void BDAction::SetValue(const Action<>& action) {
    // Setting the same callback again raises no event.
    if (action.AsHandler() == handler) return;
    handler = action.AsHandler();
    OnChanged.Raise();
}

Engine::Value BDAction::Boxed() const { return Value() ? BoxData(Value()) : Engine::Value(); }

void BDAction::SetBoxed(const Engine::Value& boxed) {
    // An empty value clears the callback.
    SetValue(boxed.IsNone() ? Action<>() : Unboxed<Action<>>(boxed));
}

void BDColor::Read(Color8& result) const { result = ToColor8(Value()); }

void BDColor::Write(const Color8& color) { SetValue(ToColor(color)); }

std::string DisplayText(const Value& boxed) {
    // Engine objects come first, as they are shown by name rather than converted to text.
    if (const auto* object = dynamic_cast<const Object*>(boxed.Target())) return object->Name();
    return boxed.IsNone() ? "" : boxed.To<std::string>();
}

}  // namespace Tolvar::SDK
