#pragma once

namespace Tolvar::SDK {

/// Shows the first requested item in a bubble above an aviary that holds a request.
class AviaryBubbleCreator {
public:
    /// Start-up hook.
    static void Init();
};

}  // namespace Tolvar::SDK
