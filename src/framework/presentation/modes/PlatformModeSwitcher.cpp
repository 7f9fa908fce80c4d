/*
 * Picks a filter from PlatformSet and passes its text to the SetMode overload that searches by
 * name, so a mode must bear exactly that text to be applied.
 */
#include "presentation/modes/PlatformModeSwitcher.h"

#include "core/config/CurrentBundle.h"

namespace Tolvar::SDK {

void PlatformModeSwitcher::Describe(TypeBuilder<PlatformModeSwitcher>& type) {
    type.Name("PlatformModeSwitcher").Base<ModeSwitcher>().Field("PlatformSet", &PlatformModeSwitcher::PlatformSet);
}

void PlatformModeSwitcher::OnEnable() {
    const PlatformType platform = CurrentBundle::platform();
    const PlatformFilter* best = nullptr;
    for (const PlatformFilter& filter : PlatformSet) {
        // A soft match gives way to a later one that isn't soft; otherwise the earlier match
        // stays.
        if (filter.CheckPlatform(platform) && (best == nullptr || (best->isSoft() && !filter.isSoft()))) best = &filter;
    }
    SetMode(best != nullptr ? best->ToString() : "Default");
}

}  // namespace Tolvar::SDK
