/*
 * Applies a mode in two passes: first the default state, then the mode's own entries on top, so
 * that what a mode doesn't mention falls back to its default. The default state comes from the
 * data or is captured once. SetMode decides whether both passes are full or soft; soft ones touch
 * only entries with AlwaysUpdate.
 */
#include "presentation/modes/ModeSwitcher.h"

#include <algorithm>
#include <ranges>

#include "engine/log/Log.h"

namespace Tolvar::SDK {

void ModeSwitcher::ObjectArray::Describe(TypeBuilder<ObjectArray>& type) {
    type.Field("ModeName", &ObjectArray::name).Field("Data", &ObjectArray::data);
}

void ModeSwitcher::Describe(TypeBuilder<ModeSwitcher>& type) {
    type.Name("ModeSwitcher")
        .Base<Component>()
        .Field("ModeObjects", &ModeSwitcher::modes)
        .Field("DefaultState", &ModeSwitcher::defaultState)
        .Operation("SetMode", static_cast<void (ModeSwitcher::*)(int)>(&ModeSwitcher::SetMode))
        .Operation("SetModeNamed", static_cast<bool (ModeSwitcher::*)(std::string_view)>(&ModeSwitcher::SetMode))
        .Property("Mode", &ModeSwitcher::Mode);
}

void ModeSwitcher::SetMode(int index) {
    // The mode is 0 before anything is applied, so the index alone can't tell a repeat: a first
    // SetMode(0) finds 0 == 0, but isApplied is still false and the mode is applied in full.
    const bool isSoft = std::exchange(mode, index) == index && isApplied;
    Apply(isSoft);
    OnSetMode.Raise(index);
}

bool ModeSwitcher::SetMode(std::string_view name) {
    const int index = ModeIndex(name);
    if (index < 0) return false;
    SetMode(index);
    return true;
}

int ModeSwitcher::ModeIndex(std::string_view name) const {
    const auto found = std::ranges::find(modes, name, &ObjectArray::name);
    return found != modes.end() ? static_cast<int>(found - modes.begin()) : -1;
}

void ModeSwitcher::Apply(bool isSoft) {
    if (mode < 0 || mode >= Count()) {
        Log::Write({LogMessage::Kind::Warning, fmt::format("Mode {} is not specified.", mode), this});
        return;
    }
    isApplied = true;
    // Must come before the entries below change their targets, or the snapshot would hold a mode's
    // look.
    if (!defaultState) defaultState = GetDefaults();
    Apply(*defaultState, true, isSoft);
    Apply(modes[static_cast<size_t>(mode)].data, false, isSoft);
}

void ModeSwitcher::Apply(const Entries& entries, bool isDefault, bool isSoft) {
    // Goes from last to first, so that the first of two rival entries is applied last and wins.
    for (const Shared<ISwitchData>& entry : entries | std::views::reverse) {
        if (entry && (!isSoft || entry->AlwaysUpdate())) entry->Apply(isDefault);
    }
}

ModeSwitcher::Entries ModeSwitcher::GetDefaults() const {
    Entries defaults;
    for (const Shared<ISwitchData>& entry : modes | std::views::transform(&ObjectArray::data) | std::views::join) {
        const Shared<ISwitchData> neutral = entry ? entry->GetDefault() : nullptr;
        if (!neutral) continue;
        // Two modes that colour the same graphic give equal snapshots, of which one is enough.
        const auto isSame = [&](const Shared<ISwitchData>& other) { return other->Equals(*neutral); };
        if (std::ranges::none_of(defaults, isSame)) defaults.push_back(neutral);
    }
    return defaults;
}

}  // namespace Tolvar::SDK
