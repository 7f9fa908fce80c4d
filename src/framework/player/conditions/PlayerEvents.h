#pragma once

namespace Tolvar::SDK {

/// Tells the statistics when players come and how far they are.
class PlayerEvents {
public:
    /// Start-up hook, after the first scene.
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK
