#pragma once

#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

/// Applies the mode for the build's app store whenever it is enabled. Modes are named "ANDROID/SAMSUNG" for one store,
/// "ANDROID/Any" for a group of stores, and "Default" for all others.
class PlatformModeSwitcher final : public ModeSwitcher {
public:
    static void Describe(TypeBuilder<PlatformModeSwitcher>& type);

    void OnEnable() override;
};

}  // namespace Tolvar::SDK
