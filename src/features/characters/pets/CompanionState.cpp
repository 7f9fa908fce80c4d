/*
 * Describes the base of pet states to the type system and works out their names.
 */
#include "characters/pets/CompanionState.h"

namespace Tolvar::SDK {

void CompanionState::Describe(TypeBuilder<CompanionState>& type) {
    type.Name("Tolvar.SDK.Entities.Companion.CompanionState").Field("name", &CompanionState::name);
}

const std::string& CompanionState::Name() const {
    constexpr std::string_view Suffix = "State";
    if (!name.empty()) return name;
    name = Type::Of(*this).ShortName();
    // Removes each occurrence, not just a trailing one: "MetricsState" becomes "Metrics". The
    // result is cached in `name`, so this runs once.
    for (size_t at = 0; (at = name.find(Suffix, at)) != std::string::npos;) name.erase(at, Suffix.size());
    return name;
}

}  // namespace Tolvar::SDK
