#pragma once

#include "core/config/PlatformFilter.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

/// Whenever it is enabled, applies the mode named after the filter that fits the build best: "ANDROID/SAMSUNG" for one
/// store, else "ANDROID/Any" for a group of stores. If no filter fits, it applies "Default".
class PlatformModeSwitcher final : public ModeSwitcher {
public:
    static void Describe(TypeBuilder<PlatformModeSwitcher>& type);

    std::vector<PlatformFilter> PlatformSet;

    void OnEnable() override;
};

}  // namespace Tolvar::SDK
