#pragma once

namespace Tolvar::SDK {

/// Reports purchases of buildings to the statistics, in whichever way they are built.
class BuildEvents {
public:
    /// Start-up hook, after the first scene.
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK
