/*
 * Checks two lesson stages that deal with ads: one lets videos be skipped for a while, and the
 * other holds a lesson back until a video is loaded.
 */
#include "services/ads/AdStages.h"

#include "core/facades/TestAds.h"
#include "progression/TestStages.h"
#include "services/Types.h"

namespace Tolvar::SDK {

TEST(AdStages, AnAllowanceLastsUntilItsLessonWithdrawsItOrStops) {
    TestStages game(TestStages::Records, RegisterServicesTypes);
    // The counter gives each stage a name of its own.
    auto skip = [count = 0](const char* fields) mutable {
        return TestStages::Stage("TutorialActionSkipAds", std::to_string(++count), fields);
    };
    Tutorial& first = game.Lesson({skip(R"("AllowedTag": "a")"), game.Waiting("wait")});
    // Without a tag the allowance covers "b" too. The later stage withdraws it while the lesson is
    // still running, whereas the first lesson loses its allowance by ending.
    Tutorial& second = game.Lesson({skip(""), game.Waiting("wait"), skip(R"("IsSkipped": false)"), game.Waiting("end")},
                                   R"("SavegameKey": "second")");
    first.Begin();
    game.Step(2);
    EXPECT_TRUE(AdsTolvar::IsVideoSkipEnabled("a"));
    EXPECT_FALSE(AdsTolvar::IsVideoSkipEnabled("b"));
    game.Named(first, "wait").Complete();
    game.Step(2);
    EXPECT_FALSE(AdsTolvar::IsVideoSkipEnabled("a"));

    second.Begin();
    game.Step(2);
    EXPECT_TRUE(AdsTolvar::IsVideoSkipEnabled("b"));
    game.Named(second, "wait").Complete();
    game.Step(2);
    EXPECT_FALSE(AdsTolvar::IsVideoSkipEnabled("b"));
}

TEST(AdStages, ALessonWaitsForAVideo) {
    TestStages game(TestStages::Records, RegisterServicesTypes);
    TestAds& ads = TestAds::Install();
    // With no video loaded, the journal stays empty because "next" can't begin.
    ads.SetLoaded(false);
    game.Lesson({game.Stage("TutorialConditionVideoLoaded", "video"), game.Waiting("next")}).Begin();
    game.Step(2);
    EXPECT_EQ(game.TakeJournal(), "");
    ads.SetLoaded(true);
    game.Step(2);
    EXPECT_EQ(game.TakeJournal(), "+next");
}

}  // namespace Tolvar::SDK
