/*
 * Defines the events and forwards calls to the installed provider, with a fallback when there is
 * none.
 */
#include "core/facades/AdsTolvar.h"

namespace Tolvar::SDK {

// Constant initialisation lets static initialisers in other files use these events.
constinit StaticEvent<> AdsTolvar::OnVideoReady;
constinit StaticEvent<const AdResult&> AdsTolvar::OnVideoShown;
constinit StaticEvent<const std::string&, const std::string&> AdsTolvar::OnVideoError;
constinit StaticEvent<const AdInfo&> AdsTolvar::OnVideoPaid;
constinit StaticEvent<int> AdsTolvar::OnTotalAdsWatched;
constinit StaticEvent<bool&, const std::string&> AdsTolvar::AllowSkipVideos;

void AdsTolvar::ShowRewardVideo(const Action<bool>& onComplete, const std::string& tag) {
    if (provider) return provider->ShowRewardVideo(onComplete, tag);
    // The callback may be empty; here it runs before ShowRewardVideo returns.
    if (onComplete) onComplete(IsVideoSkipEnabled(tag));
}

void AdsTolvar::ResetPool(const std::string& tag) {
    if (provider) provider->ResetPool(tag);
}

bool AdsTolvar::IsVideoSkipEnabled(const std::string& tag) {
    // Listeners share this one flag by reference; with no listeners it stays false.
    bool isAllowed = false;
    AllowSkipVideos.Raise(isAllowed, tag);
    return isAllowed;
}

}  // namespace Tolvar::SDK
