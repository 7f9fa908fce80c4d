#pragma once

namespace Tolvar::SDK {

/// Reports player sessions and progress to the statistics service.
class PlayerEvents {
public:
    /// Start-up hook, after the first scene.
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK
