#pragma once

#include <string>

#include "core/Core.h"
#include "engine/events/Action.h"

namespace Tolvar::SDK {

/// Videos that the player may watch for a reward. There are none on the desktop, so offers of them stay hidden.
class AdsTolvar {
public:
    static bool RewardVideoReady(const std::string&) { return false; }
    /// Answers whether it was watched to its end.
    static void ShowRewardVideo(const Action<bool>& callback, const std::string&) {
        if (callback) callback(false);
    }
};

}  // namespace Tolvar::SDK
