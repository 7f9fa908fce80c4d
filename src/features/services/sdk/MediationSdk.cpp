/*
 * Acts as an ad service inside the game: calls are recorded, and their outcomes are raised as
 * events in a later frame through Later. Load puts a unit into `loaded`, Show takes it out and
 * plays it on `screen`, and the ending goes through Finish to the revenue, reward and hiding
 * events.
 */
#include "services/sdk/MediationSdk.h"

#include "engine/frame/Application.h"
#include "gui/windows/GUIManager.h"
#include "services/ads/UIVideoClip.h"

namespace Tolvar::SDK {

void MediationStandIn::Later(std::function<void()> call) const {
    // The posted calls capture a bare `this`. The weak pointer doesn't prolong the object's life,
    // but it expires with it, so they are skipped after destruction.
    Application::Post([alive = std::weak_ptr(lifetime), call = std::move(call)] {
        if (!alive.expired()) call();
    });
}

void MediationStandIn::Initialize() {
    Record("Initialize");
    Later([this] {
        isInitialized = true;
        OnInitialized.Raise();
    });
}

IMediationSdk::Ad MediationStandIn::AdFor(Format format, const std::string& unit, const std::string& placement) const {
    const bool isVideo = format == Format::Rewarded;
    return {unit, network, isVideo ? "REWARDED" : "INTER", placement, isVideo ? videoRevenue : interstitialRevenue};
}

void MediationStandIn::Load(Format format, const std::string& unit) {
    Record("Load {}", unit);
    Later([this, format, unit] {
        // `failsToLoad` is read when the posted call runs, so a change made right after Load still
        // counts.
        if (failsToLoad) return CallbacksOf(format).OnLoadFailed.Raise({unit, {}, {}, {}});
        // The set keeps one entry however often a unit is loaded, so two loads still allow only
        // one Show.
        loaded.emplace(format, unit);
        CallbacksOf(format).OnLoaded.Raise(AdFor(format, unit));
    });
}

void MediationStandIn::Show(Format format, const std::string& unit, const std::string& placement) {
    Record("Show {} {}", unit, placement);
    const Ad ad = AdFor(format, unit, placement);
    const auto onEnd = [this, alive = std::weak_ptr(lifetime), format, ad](Ending ending) {
        // The screen may keep this callback longer than the object lives, so it checks before it
        // calls Later on it.
        if (!alive.expired()) Later([this, format, ad, ending] { Finish(format, ad, ending); });
    };
    // Erasing comes first, so the unit is used up even if the screen can't play, and the screen
    // isn't called for a unit that wasn't loaded.
    const bool isPlaying = loaded.erase({format, unit}) > 0 && screen(onEnd);
    Later([this, format, ad, isPlaying] {
        (isPlaying ? CallbacksOf(format).OnDisplayed : CallbacksOf(format).OnDisplayFailed).Raise(ad);
    });
}

// Revenue makes a viewing count as watched, so it is reported only at the end of the clip. Listeners defer their
// reactions and run the newest first, so the hiding must come in a later frame than the reward.
void MediationStandIn::Finish(Format format, const Ad& ad, Ending ending) {
    if (ending == Ending::Watched) {
        CallbacksOf(format).OnRevenuePaid.Raise(ad);
        if (format == Format::Rewarded) CallbacksOf(format).OnReward.Raise(ad);
    }
    Later([this, format, ad] { CallbacksOf(format).OnHidden.Raise(ad); });
}

bool MediationStandIn::PlayClip(std::function<void(Ending)> onEnd) {
    const Ref<UIVideoClip> window = GUIManager::GetWindow<UIVideoClip>();
    return window &&
           window->Play([onEnd](bool isWatched) { onEnd(isWatched ? Ending::Watched : Ending::ClosedEarly); });
}

}  // namespace Tolvar::SDK
