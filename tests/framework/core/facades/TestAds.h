#pragma once

#include <gtest/gtest.h>

#include <string>
#include <utility>
#include <vector>

#include "core/facades/AdsTolvar.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Rewarded videos that a test scripts. A video plays until the test calls Finish. All tags share one pool.
///
///     TestAds& ads = TestAds::Install();
///     button.RunVideo();
///     ads.Finish(TestAds::Watched);
class TestAds final : public Component, public IVideoAdsProvider {
public:
    enum Outcome { Watched, ClosedEarly };

    static TestAds& Install() {
        auto& ads = SceneObject::Create("ads").Add<TestAds>();
        AdsTolvar::Install(&ads);
        return ads;
    }

    /// Sets whether a video is available, and announces one that is.
    void SetLoaded(bool value) {
        isLoaded = value;
        if (isLoaded) AdsTolvar::OnVideoReady.Raise();
    }
    bool IsShowing() const { return isShowing; }
    /// Ends the current video: counts it, calls its callback and raises OnVideoShown.
    void Finish(Outcome outcome = Watched) {
        ASSERT_TRUE(std::exchange(isShowing, false)) << "no video is playing";
        const AdResult result{outcome == Watched, shownTags.back(), "test"};
        if (result.isOK) --left;
        if (const Action<bool> callback = std::exchange(pending, {})) callback(result.isOK);
        AdsTolvar::OnVideoShown.Raise(result);
    }

    bool RewardVideoReady(const std::string& tag) override {
        return AdsTolvar::IsVideoSkipEnabled(tag) || (isLoaded && left > 0);
    }
    void ShowRewardVideo(const Action<bool>& onComplete, const std::string& tag) override {
        if (!isLoaded) {
            if (onComplete) onComplete(AdsTolvar::IsVideoSkipEnabled(tag));
            return;
        }
        EXPECT_FALSE(std::exchange(isShowing, true)) << "a video is already playing";
        shownTags.push_back(tag);
        pending = onComplete;
    }
    int GetLeftCount(const std::string&) const override { return left; }
    int GetPoolSize(const std::string&) const override { return poolSize; }
    void ResetPool(const std::string&) override { left = poolSize; }

    void OnDestroy() override { pending = {}; }

    int poolSize = 5, left = 5;
    /// The tag of each video that was started.
    std::vector<std::string> shownTags;

private:
    bool isLoaded = true, isShowing = false;
    Action<bool> pending;
};

}  // namespace Tolvar::SDK
