/*
 * Drives the windows that shorten a running job: a bare base window, the tap panel and the
 * speed-up buttons. A town is assembled from named parts, JSON fills the panel, and a job is
 * handed to it before its buttons are clicked. Delays are checked by stepping frames and looking
 * again. Counts of items are set before the clicks that depend on them.
 */
#include "core/facades/TestAds.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/indicators/ResourceIndicator.h"
#include "itemgui/flights/DropAnimator.h"
#include "itemgui/production/TestPanel.h"
#include "itemgui/speedup/UIBaseSpeedUp.h"
#include "itemgui/speedup/UISpeedUpButton.h"
#include "itemgui/speedup/UITapTapPanel.h"

namespace Tolvar::SDK {
namespace {

// Makes the timer routine observable: ticks rises once for each frame it survives, so two routines
// at once would double the count.
class CountingSpeedUpWindow final : public UIBaseSpeedUp {
public:
    static void Describe(TypeBuilder<CountingSpeedUpWindow>& type) { type.Base<UIBaseSpeedUp>(); }

    int ticks = 0;

private:
    Routine<> UpdateTimer() override {
        for (;; ++ticks) co_await Frame();
    }
};

TEST(UIBaseSpeedUp, RunsOneTimerForAsLongAsItIsOpen) {
    TestPanel town;
    auto& close = town.Part<Button>("#close");
    town.Part<Label>("#text");
    auto& window = town.Add<CountingSpeedUpWindow>(
        R"({"closeButton": "#close", "titleText": "#text", "descriptionText": "#text"})");
    window.GetObject().SetActive(true);
    const Ref<EntityBase> bakery = &town.Build("bakery");
    // The second Open must not start another timer, and closing must stop the running one. Five
    // frames open and five closed thus add 5 a round, giving 5 and then 10.
    for (const int expected : {5, 10}) {
        ASSERT_TRUE(window.Open(bakery));
        window.Open(bakery);
        town.Step(5);
        close.OnClick.Raise();
        EXPECT_FALSE(window.IsOpened());
        town.Step(5);
        EXPECT_EQ(window.ticks, expected);
    }
}

class UITapTapPanelTest : public testing::Test, public TestPanel {
protected:
    // The parts below are initialised before this body runs, so the names in the JSON have objects
    // behind them. The bubble is a bare scene object and is registered by hand.
    UITapTapPanelTest() {
        parts["#bubble"] = &SceneObject::Create("bubble", &root);
        Fill(panel, R"({"TapMagicItem": "items#candy", "TapMagicMaxValue": 5, "HardPrice": "items#gem 2", "MinLevel": 9,
                        "DialogBubble": "#bubble", "TapTapButton": "#tap", "VideoButton": "#video", "BuyButton": "#buy",
                        "Indicator": "#bar", "ignoreSilentGains": true})");
        Fill(*GamePricing::Instance(), R"({"tapSpeedup": {"1000": 10}})");
        panel.GetObject().SetActive(true);
    }

    // OpenForced is needed because Open refuses below MinLevel 9.
    ComponentJobQueueData& Boost(int seconds) {
        ComponentJobQueueData& jobs = JobsOf(Build("bakery"));
        jobs.AddJob(seconds, Record("bread")->ID(), 1);
        panel.OpenForced();
        panel.Init(Ref(&jobs));
        return jobs;
    }

    Button &tap = Part<Button>("#tap"), &video = Part<Button>("#video"), &buy = Part<Button>("#buy");
    ResourceIndicator& bar = Part<ResourceIndicator>("#bar");
    UITapTapPanel& panel = Add<UITapTapPanel>();
};

TEST_F(UITapTapPanelTest, SpendsMagicOnTheJobAndThenOffersARefill) {
    Own("candy", 3);
    Own("gem", 2);
    ComponentJobQueueData& jobs = Boost(100);
    const Ref<EntityJob> job = jobs.GetCurrentJob();
    const Deadline end = job->endingTime;
    for (int i = 0; i < 3; ++i) tap.OnClick.Raise();
    // A tap takes off 10 seconds with the price table above, so three bring the end forward by 30.
    EXPECT_EQ(job->endingTime, end + (-30));
    panel.Close();  // The next job may be that of another building, whose panel opens by itself.
    panel.OpenForced();
    panel.Init(Ref(&jobs));
    // The refill is offered after a delay, so with no candy left both buttons are still hidden
    // here.
    EXPECT_FALSE(tap.IsActiveAndEnabled() || buy.IsActiveAndEnabled());
    Step(130);
    ASSERT_TRUE(buy.IsActiveAndEnabled());
    buy.OnClick.Raise();
    EXPECT_EQ(Count("candy"), 5);
    EXPECT_EQ(Count("gem"), 0);

    TestAds& ads = TestAds::Install();
    Own("candy", 0);
    panel.RefreshButton();
    ASSERT_TRUE(video.IsActiveAndEnabled());
    video.OnClick.Raise();
    // The count changes while the advert runs. The reward fills up to TapMagicMaxValue, so 2
    // becomes 5 and not 7.
    Own("candy", 2);
    ads.Finish();
    EXPECT_EQ(Count("candy"), 5);
}

TEST_F(UITapTapPanelTest, TakesNoMagicOnceTheJobIsOver) {
    Own("candy", 5);
    Boost(15);
    // At 10 seconds a tap the second one ends a job of 15, so the last two must leave the other 3
    // candies alone.
    for (int i = 0; i < 4; ++i) tap.OnClick.Raise();
    EXPECT_EQ(Count("candy"), 3);
}

TEST_F(UITapTapPanelTest, AppearsBrieflyForVisibleGainsEvenBelowItsLevel) {
    Own("candy", 1);
    EXPECT_FALSE(panel.Open());
    EXPECT_FALSE(panel.IsOpened());
    // Own is a silent gain and left the panel closed, while this visible one opens it despite the
    // level.
    Items().AddItem(*Some("candy", 1));
    EXPECT_TRUE(panel.IsOpened());
    Step(200);
    EXPECT_FALSE(panel.IsOpened());
}

TEST_F(UITapTapPanelTest, WaitsForTheMagicThatFliesToItsBar) {
    for (const bool isFlightFirst : {true, false}) {
        Ref<ResourceIndicator> target;
        if (!isFlightFirst) Items().AddItem(*Some("candy", 1));
        DropAnimator::OverrideIndicator.Raise(Record("candy")->ID(), target);
        ASSERT_EQ(target, &bar);
        if (isFlightFirst) Items().AddItem(*Some("candy", 1));
        // A plain gain closes the panel within 200 steps, as the test before shows. Here it
        // outlasts 250 because the flight hasn't landed yet.
        Step(250);
        EXPECT_TRUE(panel.IsOpened()) << isFlightFirst;
        // The landing starts a new closing delay: the panel is open after 150 more steps and
        // closed after 200.
        bar.AnimationStart(&panel, Items().ItemCount(Record("candy")->ID()), 1);
        bar.AnimationStep(&panel);
        Step(150);
        EXPECT_TRUE(panel.IsOpened());
        Step(50);
        EXPECT_FALSE(panel.IsOpened());
    }
}

TEST_F(UITapTapPanelTest, ItsSpeedUpButtonKnowsTheTargetUnlessASecondaryOneCoversIt) {
    auto& main = Add<UISpeedUpButton>("{}", &panel.GetObject());
    auto& secondary = Add<UISpeedUpButton>(R"({"IsSecondary": true})");
    secondary.GetObject().SetActive(true);
    main.GetObject().SetActive(true);
    EXPECT_TRUE(main.GetTargets().empty());
    const std::vector<Ref<EntityBase>> bakery{Boost(100).Entity()};
    // The first argument picks the secondary button. While that one is active, the main button
    // gets no target even though its panel has the job.
    EXPECT_TRUE(UISpeedUpButton::GotTarget(true, bakery));
    EXPECT_FALSE(UISpeedUpButton::GotTarget(false, bakery));
    secondary.GetObject().SetActive(false);
    EXPECT_TRUE(UISpeedUpButton::GotTarget(false, bakery));
    panel.Close();
    EXPECT_FALSE(UISpeedUpButton::Current(false));
}

}  // namespace

}  // namespace Tolvar::SDK
