/*
 * Hands the ad service one completion callback that branches on the result; the callback holds its
 * own copies of the action and toast duration, since it may run after WatchVideo has returned.
 */
#include "gui/videos/WatchVideo.h"

#include "core/facades/AdsTolvar.h"
#include "core/localisation/Language.h"
#include "core/runtime/Messages.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void WatchVideo(const std::string& tag, const Action<>& onWatched, float toastSeconds) {
    const auto onComplete = [onWatched, toastSeconds](bool isWatched) {
        if (!isWatched) return Messages::Show(Language::Get("ads_skipped"), toastSeconds);
        if (onWatched.IsLiving()) onWatched();
    };
    AdsTolvar::ShowRewardVideo(Action<bool>(PlayerItems::Current().Get(), onComplete), tag);
}

}  // namespace Tolvar::SDK
