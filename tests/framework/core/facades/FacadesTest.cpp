/*
 * Drives the statistics and advertising facades through providers that record or script what
 * happens. Events go from Statistics to the installed provider, which applies the modifiers and
 * keeps the result for the test to read. The advertising test first lets a video play to its end,
 * then destroys the provider and looks at what the facade answers alone.
 */
#include "core/facades/Statistics.h"

#include "core/facades/TestAds.h"
#include "core/facades/TestStatistics.h"
#include "core/TestCore.h"

namespace Tolvar::SDK {

namespace {

void AppendMarker(std::string_view, StatParameters& parameters) { parameters.emplace_back("marker"); }

TEST(Statistics, TypedParametersReachTheProviderAndModifiersRunOncePerEvent) {
    TestCore core;
    const RecordedStatistics& provider = RecordedStatistics::Install();
    // Adding the same binding twice counts once: the event below arrives with its own two
    // parameters and a single marker.
    for (int i = 0; i < 2; ++i) Statistics::AddParametersModifier(StatEvent::REVENUE, Bind<&AppendMarker>());

    Statistics::SetEvent(StatEvent::REVENUE, {StatParameterDouble("value", 0.1), {"currency", "EUR"}});
    ASSERT_EQ(provider.received.size(), 3u);
    EXPECT_EQ(provider.received[0].GetKind(), StatParameter::Kind::Double);
    EXPECT_EQ(provider.received[0].AsDouble(), 0.1);
    EXPECT_EQ(provider.received[1], StatParameter("currency", "EUR"));

    // The modifier belongs to REVENUE, so these two parameters arrive unchanged. The provider sees
    // the event's text name, which differs from the enumerator.
    Statistics::SetEvent(StatEvent::PRELOAD, {"first", "second"});
    EXPECT_EQ(provider.name, "PRELOAD_STARTED");
    EXPECT_EQ(provider.received, (StatParameters{StatParameter("first"), StatParameter("second")}));

    Statistics::RemoveParametersModifier(StatEvent::REVENUE, Bind<&AppendMarker>());
    Statistics::SetEvent(StatEvent::REVENUE);
    EXPECT_TRUE(provider.received.empty());
}

TEST(StatParameter, ParsesWholeNumbersOnly) {
    struct Case {
        const char* text;
        int64_t asLong;
        double asDouble;
    };
    // Spaces around a number and a leading plus are accepted. "1e3" is 1000 as a double but 0 as a
    // long, and a decimal comma makes both 0.
    for (const Case& c :
         {Case{"-12", -12, -12}, Case{" +7 ", 7, 7}, Case{"1e3", 0, 1000}, Case{"1,5", 0, 0}, Case{"", 0, 0}}) {
        EXPECT_EQ(StatParameter(c.text).AsLong(), c.asLong) << c.text;
        EXPECT_EQ(StatParameter(c.text).AsDouble(), c.asDouble) << c.text;
    }
    // A name of nothing but white space counts as no name.
    EXPECT_FALSE(StatParameter(" \t", "x").HasName());
}

TEST(AdsTolvar, FallsBackToTheSkipPermissionOnceTheProviderIsGone) {
    TestCore core;
    std::string answers;
    const Action<bool> note(nullptr, [&](bool isWatched) { answers += isWatched ? "yes " : "no "; });
    TestAds& ads = TestAds::Install();
    EXPECT_TRUE(AdsTolvar::RewardVideoReady("gift"));
    AdsTolvar::ShowRewardVideo(note, "gift");
    ads.Finish();
    EXPECT_EQ(AdsTolvar::GetLeftCount("gift"), 4);

    ads.GetObject().Destroy();
    core.Step();
    EXPECT_FALSE(AdsTolvar::RewardVideoReady("gift"));
    // The handler answers through its reference parameter. With no provider left, ShowRewardVideo
    // passes that answer straight to the callback: no for "gift", yes for "lesson", after the yes
    // from the finished video.
    AdsTolvar::AllowSkipVideos.Add(nullptr,
                                   [](bool& isAllowed, const std::string& tag) { isAllowed = tag == "lesson"; });
    AdsTolvar::ShowRewardVideo(note, "gift");
    AdsTolvar::ShowRewardVideo(note, "lesson");
    EXPECT_EQ(answers, "yes no yes ");
}

}  // namespace

}  // namespace Tolvar::SDK
