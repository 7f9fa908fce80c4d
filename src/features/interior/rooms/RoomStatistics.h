#pragma once

namespace Tolvar::SDK::Interior {

/// Reports what the player does in rooms as analytics events.
class AdEvents {
public:
    /// Start-up hook, before the first scene.
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK::Interior
