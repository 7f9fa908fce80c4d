#pragma once

#include <gtest/gtest.h>

#include "core/facades/AdsTolvar.h"
#include "services/ads/InterstitialsManager.h"
#include "services/ads/VideoAdsManager.h"
#include "services/sdk/MediationSdk.h"
#include "services/TestServices.h"

namespace Tolvar::SDK {

/// A build with ad units. An ad plays until the test calls End.
class TestAdServices : public TestServices {
public:
    using Ending = MediationStandIn::Ending;

    /// The arguments are the ids of the units of each kind.
    explicit TestAdServices(const std::vector<std::string>& videos = {"video"},
                            const std::vector<std::string>& interstitials = {},
                            const std::vector<std::string>& banners = {})
        : TestServices(RegisterServicesTypes) {
        Write("Bundles.json", fmt::format(R"({{"type": "BundleManager", "bundles": [{{"Platform": "ANDROID", "data": [
            {{"type": "BundleDataAds", "UseBanners": true, "VideoAdPlacements": [{}],
              "InterstitialAdPlacements": [{}], "BannerAdPlacements": [{}]}}]}}]}})",
                                          Placements(videos), Placements(interstitials), Placements(banners)));
        Write("DataManager.json", R"({"type": "DataManager", "allAssets": ["sounds"]})");
        Write("sounds.json",
              R"({"type": "SoundDatabase", "records": {"SFX/": {"settings": {"volume": 1}, "tap": {"id": 0}}}})");
        Create(R"({"type": "SoundManager"})");
        sdk.screen = [this](std::function<void(Ending)> onEnd) {
            endAd = std::move(onEnd);
            return canDisplay;
        };
    }

    /// Creates a manager and lets it load its ads.
    template<class Manager>
    Manager& Start(const std::string& fields) {
        SceneObject& object = Create(fmt::format(R"({{"type": "{}", {}}})", Type::Of<Manager>().Name(), fields));
        Wait(4);
        return *object.Find<Manager>();
    }
    /// Lets game time and the clock pass together.
    void Wait(int seconds) {
        for (int i = 0; i < seconds; ++i) {
            PassTime(1);
            Step(4, 0.25);
        }
    }
    /// Requests a video. Its answer is appended to `answers` as "y" or "n".
    void Request(const std::string& tag) {
        AdsTolvar::ShowRewardVideo({&Get(), [this](bool isOK) { answers += isOK ? 'y' : 'n'; }}, tag);
    }
    /// Ends the ad that is playing, and lets the next one load.
    void End(Ending ending = Ending::Watched) {
        ASSERT_TRUE(endAd) << "no ad is playing";
        std::exchange(endAd, {})(ending);
        Step(16, 0.25);
    }
    void Watch(const std::string& tag, Ending ending = Ending::Watched) {
        Request(tag);
        End(ending);
    }
    /// Returns the calls to the ad service that begin with `prefix`, since the last time.
    std::vector<std::string> TakeCalls(std::string_view prefix) {
        std::vector<std::string> calls = sdk.TakeCalls();
        std::erase_if(calls, [&](const std::string& call) { return !call.starts_with(prefix); });
        return calls;
    }

    MediationStandIn& sdk = RecordCallsOf<MediationSdk>();
    bool canDisplay = true;
    std::string answers;

private:
    static std::string Placements(const std::vector<std::string>& units) {
        std::string list;
        for (const std::string& unit : units) {
            list += fmt::format(R"({}{{"wrapperType": "AppLovinMAX", "companyID": "key", "placementID": "{}"}})",
                                list.empty() ? "" : ", ", unit);
        }
        return list;
    }

    std::function<void(Ending)> endAd;
};

}  // namespace Tolvar::SDK
