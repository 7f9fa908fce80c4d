#pragma once

#include <string>

#include "core/facades/AdInfo.h"
#include "core/facades/Facade.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// Loads, rations and shows rewarded videos. The calls are those of AdsTolvar, whose events the provider raises.
class IVideoAdsProvider {
public:
    virtual ~IVideoAdsProvider() = default;
    virtual bool RewardVideoReady(const std::string& tag) = 0;
    virtual void ShowRewardVideo(const Action<bool>& onComplete, const std::string& tag) = 0;
    virtual int GetLeftCount(const std::string& tag) const = 0;
    virtual int GetPoolSize(const std::string& tag) const = 0;
    virtual void ResetPool(const std::string& tag) = 0;
};

/// Rewarded videos. A tag names the place where a video is offered; it has its own daily limit or draws on a shared
/// pool. Without a provider there are no videos, so their offers stay hidden.
class AdsTolvar : public Facade<IVideoAdsProvider> {
public:
    /// Raised when a video has finished loading.
    static StaticEvent<> OnVideoReady;
    /// Raised after every viewing, right after its completion callback.
    static StaticEvent<const AdResult&> OnVideoShown;
    /// Raised with the reason and the network's name.
    static StaticEvent<const std::string&, const std::string&> OnVideoError;
    static StaticEvent<const AdInfo&> OnVideoPaid;
    /// Raised when the total number of views reaches one of the configured milestones.
    static StaticEvent<int> OnTotalAdsWatched;
    /// Listeners set the flag to grant the reward of the given tag even if no video is available. Tutorials use this.
    static StaticEvent<bool&, const std::string&> AllowSkipVideos;

    /// Returns whether a video may be offered for `tag` now.
    static bool RewardVideoReady(const std::string& tag) { return provider && provider->RewardVideoReady(tag); }
    /// Shows a video. In a later frame, `onComplete` is called with whether it counts as watched. If there is nothing
    /// to show, `onComplete` is called at once with the result of IsVideoSkipEnabled.
    static void ShowRewardVideo(const Action<bool>& onComplete, const std::string& tag);
    /// Returns the views left for `tag`; the largest int if it is unlimited.
    static int GetLeftCount(const std::string& tag) { return provider ? provider->GetLeftCount(tag) : 0; }
    /// Returns the daily limit of `tag`, or the size of the shared pool if it has none.
    static int GetPoolSize(const std::string& tag) { return provider ? provider->GetPoolSize(tag) : 0; }
    /// Restores the daily views of `tag`.
    static void ResetPool(const std::string& tag);
    static bool IsVideoSkipEnabled(const std::string& tag);
};

}  // namespace Tolvar::SDK
