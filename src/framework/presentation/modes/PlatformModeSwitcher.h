#pragma once

#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

/// Shows the mode of the shop for which the game is built, whenever it is enabled. Modes are named "ANDROID/SAMSUNG"
/// for one shop, "ANDROID/Any" for a group of them, and "Default" for all others.
class PlatformModeSwitcher final : public ModeSwitcher {
public:
    static void Describe(TypeBuilder<PlatformModeSwitcher>& type);

    void OnEnable() override;
};

}  // namespace Tolvar::SDK
