#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

/// Shows a dialog when the player's game can't be loaded whole, or can't be saved.
class ProfileAlerts {
public:
    /// Start-up hook, before the first scene.
    static void SubscribeEvents();
    static void Reset() { isUnsaved = isDamageTold = false; }

private:
    static inline constinit bool isUnsaved = false;     // the last save couldn't be written
    static inline constinit bool isDamageTold = false;  // Each trip loads the damaged part again.
};

}  // namespace Tolvar::SDK
