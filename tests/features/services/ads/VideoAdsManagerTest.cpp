/*
 * Checks rewarded videos from the request to the answer, together with the view limits, the
 * profile data and the sound muting around them. A test starts a VideoAdsManager, requests videos
 * by tag through AdsTolvar and ends them by hand, then reads the answers, the remaining counts or
 * the recorded service calls. Ending an ad advances game steps but not the clock, so refill times
 * can be worked out exactly from the explicit waits.
 */
#include <gmock/gmock.h>

#include "core/facades/Statistics.h"
#include "presentation/sound/Sound.h"
#include "services/ads/ConditionViewAds.h"
#include "services/ads/TestAdServices.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

namespace {

using testing::ElementsAre;

// Untagged limits are a pool of 5 views with one refill per 600 seconds. "daily" and "free" have
// rules of their own, and the tests use "any" for a tag without settings.
constexpr const char* VideoLimits = R"("poolSizeExp": 5, "cooldownTimeExp": 600, "tagSettings": [
    {"tag": "daily", "showsPerDay": 2}, {"tag": "free", "unlimited": true, "alwaysOn": true}])";

bool AreEffectsMuted() { return Sound::GetCategoryVolume("SFX") == 0; }

/// Records each event as a line of its name and values.
struct AdStatisticsJournal final : Component, IStatisticsProvider {
    void SetEvent(std::string_view event, StatParameters parameters) override {
        lines.emplace_back(event);
        // Only values are kept, not parameter names, so an expected line depends on the order in
        // which the parameters are passed.
        for (const StatParameter& parameter : parameters) lines.back() += ' ' + parameter.Value;
    }
    void SetEventPayment(std::string_view, const std::string&, float) override {}
    void SendEvents() override {}
    void StartTimer(std::optional<int>) override {}
    void StopTimer() override {}
    std::vector<std::string> lines;
};

}  // namespace

TEST(RewardedVideos, ThePoolRefillsAndKeepsTheElapsedPart) {
    TestAdServices game;
    auto& ads = game.Start<VideoAdsManager>(VideoLimits);
    ads.SetCurrentPoolSize(2);
    game.PassTime(1496);  // 1500 seconds since the manager started
    game.Step();
    // 1500 seconds hold two whole refills of 600, which takes the pool from 2 to 4 and leaves 300
    // seconds towards the next.
    EXPECT_EQ(AdsTolvar::GetLeftCount("any"), 4);
    game.Watch("any");
    game.Reload();
    // The 300 seconds left over must survive both the watched video and the reload: the next view
    // comes after 300 more seconds, not 600.
    game.Wait(299);
    EXPECT_EQ(AdsTolvar::GetLeftCount("any"), 3);
    game.Wait(1);
    EXPECT_EQ(AdsTolvar::GetLeftCount("any"), 4);

    ads.SetCurrentPoolSize(0);
    EXPECT_FALSE(AdsTolvar::RewardVideoReady("any"));
    // "daily" has its own allowance and stays available while the shared pool is empty.
    EXPECT_TRUE(AdsTolvar::RewardVideoReady("daily"));
    // Enough time for 1666 refills, yet the count must stop at the pool size of 5.
    game.PassTime(1'000'000);
    game.Step();
    EXPECT_EQ(AdsTolvar::GetLeftCount("any"), 5);
}

TEST(RewardedVideos, AClockThatIsSetBackTakesNoViews) {
    TestAdServices game;
    game.Start<VideoAdsManager>(VideoLimits).SetCurrentPoolSize(2);
    // The elapsed time becomes negative here, worth minus 1500 refills. The count must stay at 2,
    // and refilling must go on from the new clock without waiting for the old time to return.
    game.PassTime(-900'000);
    game.Step();
    EXPECT_EQ(AdsTolvar::GetLeftCount("any"), 2);
    game.Reload();
    game.PassTime(1200);  // two refills; the first may already have begun
    game.Step();
    EXPECT_GE(AdsTolvar::GetLeftCount("any"), 3);
}

TEST(RewardedVideos, ADailyLimitIsSavedAndEndsWithTheDay) {
    TestAdServices game;
    game.Start<VideoAdsManager>(VideoLimits);
    for (const char* tag : {"daily", "daily", "free"}) game.Watch(tag);
    const ProfileDictionary saved = game.Save();
    game.Load({});
    EXPECT_TRUE(AdsTolvar::RewardVideoReady("daily"));
    game.Load(saved);
    EXPECT_FALSE(AdsTolvar::RewardVideoReady("daily"));
    // Neither the two "daily" views nor the "free" one was drawn from the shared pool, though all
    // three count in totalViews.
    EXPECT_EQ(AdsTolvar::GetLeftCount("any"), 5);
    EXPECT_EQ(AdsTolvar::GetLeftCount("free"), INT32_MAX);
    EXPECT_EQ(VideoAdsManager::Instance()->totalViews(), 3);

    bool isOfferedAgain = false;
    // Availability is read inside the event, so an announcement that comes before the daily count
    // is reset doesn't satisfy the test.
    AdsTolvar::OnVideoReady.Add(VideoAdsManager::Instance().Get(),
                                [&] { isOfferedAgain = AdsTolvar::RewardVideoReady("daily"); });
    game.PassTime(86400);
    game.Step();
    game.Save();
    EXPECT_EQ(AdsTolvar::GetLeftCount("daily"), 2);
    game.Step();
    EXPECT_TRUE(isOfferedAgain) << "the map's bubbles follow this event";
}

TEST(RewardedVideos, LevelsSegmentsAndBrokenFormulas) {
    TestAdServices game;
    // Each pool size names its source: 9 is the general one, 7 and 8 belong to filters that must
    // not match. Only the third filter fits this player, and at level 5 its "L / 2" gives 2.
    auto& ads = game.Start<VideoAdsManager>(R"("minLevel": 5, "poolSizeExp": 9,
        "tagSettings": [{"tag": "free", "alwaysOn": true}], "filteredSettings": [
        {"spendingMask": "IsPaying", "stayingMask": "Unknown", "poolSizeExp": 7},
        {"spendingMask": "NotSpend", "stayingMask": "WillStay", "poolSizeExp": 8},
        {"spendingMask": "NotSpend, WillSpend", "stayingMask": "Unknown", "poolSizeExp": "L / 2"}])");
    game.Get().SetLevel(4);
    EXPECT_FALSE(AdsTolvar::RewardVideoReady("any"));
    // "alwaysOn" lifts the minimum level of 5 for this tag.
    EXPECT_TRUE(AdsTolvar::RewardVideoReady("free"));
    game.Get().SetLevel(5);
    EXPECT_TRUE(AdsTolvar::RewardVideoReady("any"));
    EXPECT_EQ(ads.PoolSize(), 2);
    // No cooldown formula is given in these settings, and the result is then 1.
    EXPECT_EQ(ads.CoolDownTime(), 1);
}

TEST(RewardedVideos, EveryRequestIsAnsweredOnceAndGivesTheSoundBack) {
    using Ending = TestAdServices::Ending;
    struct Case {
        const char* name;
        const char* network;
        bool canDisplay, isInterstitial;
        Ending ending;
        const char* answer;
    };
    for (const Case& c : {Case{"watched", "House", true, false, Ending::Watched, "y"},
                          Case{"closed early", "House", true, false, Ending::ClosedEarly, "n"},
                          Case{"closed early, lenient network", "Other", true, false, Ending::ClosedEarly, "y"},
                          Case{"not displayed", "House", false, false, {}, "n"},
                          Case{"interstitial", "House", true, true, Ending::Watched, "y"},
                          Case{"interstitial not displayed", "House", false, true, {}, "n"}}) {
        SCOPED_TRACE(c.name);
        TestAdServices game({"video"}, {"inter"});
        game.sdk.network = c.network;
        game.sdk.videoRevenue = 0.012;
        // The interstitial replaces the video only when it earns more: 0.013 against 0.012. At
        // equal revenue the video is shown.
        game.sdk.interstitialRevenue = c.isInterstitial ? 0.013 : 0.012;
        game.canDisplay = c.canDisplay;
        game.Start<InterstitialsManager>(R"("initialCooldown": 0, "onLoadCooldown": 0)");
        auto& ads = game.Start<VideoAdsManager>(VideoLimits);

        game.Request("any");
        EXPECT_TRUE(AreEffectsMuted());
        EXPECT_THAT(game.TakeCalls("Show"), ElementsAre(c.isInterstitial ? "Show inter any" : "Show video any"));
        // An ad that can't be displayed has no ending to report, so c.ending goes unused and 6
        // seconds of steps pass instead, enough for the failure and the next load.
        c.canDisplay ? game.End(c.ending) : game.Step(24, 0.25);
        const bool isWatched = game.answers == "y";
        // The whole string is compared, so a second answer to the same request would fail here
        // too.
        EXPECT_EQ(game.answers, c.answer);
        EXPECT_FALSE(AreEffectsMuted());
        // Only a rewarded view costs one of the 5 and pushes the next interstitial 180 seconds
        // away. totalViews rises even when the ad failed or was closed early.
        EXPECT_EQ(ads.currentPoolSize(), isWatched ? 4 : 5);
        EXPECT_EQ(ads.totalViews(), 1);
        EXPECT_EQ(InterstitialsManager::Instance()->NextShow() == Deadline::In(180), isWatched);
        EXPECT_TRUE(ads.videoLoaded());
    }
}

TEST(RewardedVideos, AReplacedRequestFailsAndEachUnitReportsOnlyItsOwnAds) {
    TestAdServices game({"first", "second"});
    game.sdk.videoRevenue = 0.0042;
    game.Start<VideoAdsManager>(VideoLimits);
    EXPECT_THAT(game.TakeCalls("Initialize"), ElementsAre("Initialize"));
    auto& statistics = SceneObject::Create("statistics").Add<AdStatisticsJournal>();
    Statistics::Install(&statistics);

    game.Request("old");
    game.Request("new");
    game.Step();
    // The second request takes over while the first ad is open. The first is answered "n" at once,
    // but the sound stays off because the second ad is playing.
    EXPECT_EQ(game.answers, "n");
    EXPECT_TRUE(AreEffectsMuted());
    // The fixture keeps one ending callback and the second ad has overwritten the first, so this
    // ends "second" alone. The journal must then hold no revenue for "first", and 0.0042 must
    // arrive unrounded.
    game.End();
    EXPECT_EQ(game.answers, "ny");
    EXPECT_THAT(statistics.lines,
                ElementsAre("REVENUE AppLovin House REWARDED second 0.0042 USD", "AD new House", "EVENT AD1"));
}

TEST(RewardedVideos, FailedLoadsAreSpacedAndRetried) {
    TestAdServices game;
    game.sdk.failsToLoad = true;
    game.Start<VideoAdsManager>(VideoLimits);
    game.TakeCalls("");
    game.Wait(6);
    // Four loads in six seconds is one per 1.5 seconds on average: failures are neither retried on
    // every step nor given up.
    EXPECT_EQ(game.TakeCalls("Load").size(), 4);
    EXPECT_FALSE(AdsTolvar::RewardVideoReady("any"));
    game.Request("any");
    // With nothing loaded the refusal comes within the call itself, before any step.
    EXPECT_EQ(game.answers, "n");

    int announced = 0;
    AdsTolvar::OnVideoReady.Add(&game.Get(), [&] { ++announced; });
    game.sdk.failsToLoad = false;
    game.Wait(2);
    EXPECT_GT(announced, 0);
    EXPECT_TRUE(AdsTolvar::RewardVideoReady("any"));
}

TEST(RewardedVideos, ASuccessorTakesOverTheSection) {
    TestAdServices game;
    game.Start<VideoAdsManager>(VideoLimits);
    game.Watch("daily");
    game.Save();
    // The manager is destroyed with this ad still open, so its destruction has to give the sound
    // back.
    game.Request("any");
    VideoAdsManager::Instance()->GetObject().DestroyNow();
    EXPECT_FALSE(AreEffectsMuted());
    game.Start<VideoAdsManager>(VideoLimits);
    // The successor gets no Load call. It must pick up the section by itself and find one of the
    // two daily views used.
    EXPECT_EQ(AdsTolvar::GetLeftCount("daily"), 1);
}

TEST(RewardedVideos, AConditionCountsWatchedVideosAcrossASave) {
    TestAdServices game;
    game.Start<VideoAdsManager>(VideoLimits);
    // Builds a condition in the order fields, saved state, Init. An empty pointer stands for a
    // condition without a save.
    const auto make = [](const Shared<JsonObject>& saved) {
        const auto made = MakeShared<ConditionViewAds>();
        NoMistakes context;
        ReadFields(*made, {{"watchAdsCount", 2}}, context);
        made->Deserialize(saved);
        made->Init();
        return made;
    };
    const auto first = make({});
    game.Watch("any");
    game.Watch("any", TestAdServices::Ending::ClosedEarly);
    first->DeInit();
    // The count is 1 here, as the video closed early doesn't add to it. It must still be there to
    // serialize after DeInit.
    const auto second = make(first->Serialize());
    EXPECT_FALSE(second->IsTrue());
    game.Watch("any");
    EXPECT_TRUE(second->IsTrue());
    // After DeInit the first condition no longer listens, so it stays at 1 while the second
    // reaches 2.
    EXPECT_FALSE(first->IsTrue());
}

}  // namespace Tolvar::SDK
