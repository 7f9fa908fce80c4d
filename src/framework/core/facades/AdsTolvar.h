#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Action.h"

namespace Tolvar::SDK {

/// Rewarded video ads. There are none on the desktop, so their offers stay hidden.
class AdsTolvar {
public:
    static bool RewardVideoReady(const std::string&) { return false; }
    /// Passes `callback` whether the video was watched to the end.
    static void ShowRewardVideo(const Action<bool>& callback, const std::string&) {
        if (callback) callback(false);
    }
};

}  // namespace Tolvar::SDK
