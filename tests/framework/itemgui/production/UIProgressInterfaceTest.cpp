/*
 * Checks the window that shows the remaining time of jobs or of a plain timer and lets the player
 * cut it short. Jobs come from bakeries built by Work, and the window is opened with one or more
 * of their queues. A press then finishes the shown job for gems, all jobs at a joint price, or a
 * job in return for a video. Payments and bank requests are written to one string, so their order
 * is checked too.
 */
#include "itemgui/production/UIProgressInterface.h"

#include <fmt/format.h>

#include "core/facades/TestAds.h"
#include "core/runtime/Clocks.h"
#include "engine/canvas/widgets/Button.h"
#include "gui/sliders/SliderKinds.h"
#include "itemgui/production/TestPanel.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

class UIProgressInterfaceTest : public testing::Test, public TestPanel {
protected:
    UIProgressInterfaceTest() {
        for (const char* label : {"#title", "#time", "#price", "#number", "#all-price", "#off"}) Part<Label>(label);
        for (const char* button : {"#speed", "#all-speed", "#video", "#free"}) Part<Button>(button);
        Part<Rect>("#panel");
        Part<AnchorSlider>("#bar");
        Part<Image>("#kind");
        Fill(Part<ModeSwitcher>("#modes"), R"({"ModeObjects": [{}, {}, {}]})");
        // These two are plain scene objects without a widget, so they are entered by hand. Like
        // the other parts, they must be there before Fill looks up the names in the window's
        // fields.
        parts["#coin"] = &SceneObject::Create("coin", &root);
        parts["#all"] = &SceneObject::Create("all", &root);
        Fill(window, R"({
            "titleText": "#title", "mainPanel": "#panel", "slider": "#bar", "timeText": "#time",
            "speedUpButton": "#speed", "priceIcon": "#coin", "priceText": "#price", "massSpeedupPanel": "#all",
            "buttonSwitcher": "#modes", "massSpeedupIcon": "#kind", "massSpeedupCount": "#number",
            "massPriceText": "#all-price", "labelOffText": "#off", "massSpeedUpButton": "#all-speed",
            "videoSpeedUpButton": "#video", "freeSpeedUpButton": "#free"})");
        window.GetObject().SetActive(true);
        // With this table a job of 20 seconds costs 1 gem and one of 90 seconds costs 3.
        Fill(*GamePricing::Instance(), R"({"timeToGems": {"30": 1, "100": 3}})");
        Payment::OnBankWindowRequestedFull.Add(
            &window, [this](const Payment::BankRequest& bank) { heard += fmt::format("bank {}; ", bank.count); });
        Payment::OnSuccessfulPayment.Add(&window, [this](const std::string& tag, const Item& price) {
            heard += fmt::format("{} {}; ", tag, price.Count());
        });
    }

    std::string Text(const char* label) const { return static_cast<Label&>(*parts.at(label)).Text(); }
    void Press(const char* button) const { static_cast<Button&>(*parts.at(button)).OnClick.Raise(); }
    // Each call builds another bakery, so two jobs run side by side instead of waiting in one
    // queue.
    ComponentJobQueueData& Work(int seconds) {
        ComponentJobQueueData& jobs = JobsOf(Build("bakery"));
        jobs.AddJob(seconds, Record("bread")->ID(), 1);
        return jobs;
    }

    UIProgressInterface& window = Add<UIProgressInterface>();
    std::string heard;
};

TEST_F(UIProgressInterfaceTest, FinishesAJobForGems) {
    ComponentJobQueueData& slow = Work(90);
    ComponentJobQueueData& quick = Work(20);
    // The flag picks the shown job: with true it is the one that ends first, here 20 seconds for 1
    // gem; with false it is the first in the list, 90 seconds for 3 gems.
    ASSERT_TRUE(window.Open({&slow, &quick}, true));
    EXPECT_EQ(Text("#price"), "1") << "it shows what ends first";
    EXPECT_EQ(Text("#number"), "x2");
    // Without gems the press leads to the bank for the missing 1. The window closes, but the job
    // goes on.
    Own("gem", 0);
    Press("#speed");
    EXPECT_FALSE(window.IsOpened());
    EXPECT_TRUE(quick.GotJob());
    EXPECT_EQ(heard, "bank 1; ");

    Own("gem", 5);
    ASSERT_TRUE(window.Open({&slow, &quick}, false));
    EXPECT_EQ(Text("#price"), "3") << "the first one";
    Press("#speed");
    EXPECT_FALSE(slow.GotJob());
    EXPECT_TRUE(quick.GotJob());
    EXPECT_EQ(Count("gem"), 2);
    EXPECT_EQ(heard, "bank 1; craft 3; ");
    EXPECT_FALSE(window.Open({&slow}, true)) << "nothing is left to do there";
}

TEST_F(UIProgressInterfaceTest, FinishesAllJobsAtADiscount) {
    AllowErrors(R"(has no effect "castSuccess")");
    ComponentJobQueueData& slow = Work(90);
    ComponentJobQueueData& other = Work(90);
    Own("gem", 10);
    ASSERT_TRUE(window.Open({&slow, &other}, true));
    const double price = GamePricing::SpeedUpPrice(GamePricing::Handles{&slow, &other});
    // Bought one by one, the two jobs would cost 3 gems each, so anything below 6 is a discount.
    EXPECT_LT(price, 6);
    Press("#all-speed");
    EXPECT_FALSE(slow.GotJob() || other.GotJob());
    EXPECT_EQ(Count("gem"), 10 - price);
    EXPECT_EQ(heard, fmt::format("craft {}; ", price));
    Step(20);
}

TEST_F(UIProgressInterfaceTest, KeepsItsPromiseIfTheShownJobEndsDuringTheVideo) {
    AllowErrors(R"(has no effect "castSuccess")");
    TestAds& ads = TestAds::Install();
    ComponentJobQueueData& slow = Work(90);
    // The job of 2 seconds ends first, so it is the one shown when the video starts. It runs out
    // before the video does, and the reward then goes to the slow job that is still running.
    ASSERT_TRUE(window.Open({&Work(2), &slow}, true));
    Press("#video");
    PassTime(3);
    Step(70);
    ASSERT_FALSE(window.IsOpened());
    ads.Finish();
    EXPECT_FALSE(slow.GotJob());
    Step(20);
}

TEST_F(UIProgressInterfaceTest, FinishesTheOthersWhenOneHasGone) {
    // A Ref becomes empty when its target is destroyed, which a plain reference can't show. It is
    // checked below before the rest of the list is finished.
    const Ref<ComponentJobQueueData> gone = &Work(90);
    ComponentJobQueueData& other = Work(90);
    Own("gem", 10);
    ASSERT_TRUE(window.Open({gone, &other}, true));
    gone->Entity()->Destroy();
    Step(2);
    ASSERT_FALSE(gone);
    ASSERT_TRUE(window.IsOpened());
    Press("#all-speed");
    EXPECT_FALSE(other.GotJob());
    EXPECT_LT(Count("gem"), 10);

    ComponentJobQueueData& last = Work(90);
    ASSERT_TRUE(window.Open({&last}, true));
    // With no other job in the list the window closes at once, without waiting for a step.
    last.Entity()->Destroy();
    EXPECT_FALSE(window.IsOpened());
}

TEST_F(UIProgressInterfaceTest, CountsDownWhateverTakesTime) {
    int spedUp = 0;
    const auto timer = [&](int seconds) {
        return GUIController::Timer{.finishTime = Deadline::In(seconds),
                                    .seconds = 100,
                                    .name = "A house",
                                    .speedUp = Action<>(&root, [&] { ++spedUp; })};
    };
    // A deadline that has already passed leaves nothing to count, so the window doesn't open.
    EXPECT_FALSE(window.Open(timer(-1)));
    ASSERT_TRUE(window.Open(timer(50)));
    EXPECT_EQ(Text("#title"), "A house");
    EXPECT_FALSE(window.Open(timer(20))) << "one at a time";
    Press("#speed");
    EXPECT_EQ(spedUp, 1);
    EXPECT_FALSE(window.IsOpened());

    ASSERT_TRUE(window.Open(timer(2)));
    // A timer that runs out by itself closes the window without calling speedUp, so the count
    // stays at 1.
    PassTime(3);
    Step(2);
    EXPECT_FALSE(window.IsOpened());
    EXPECT_EQ(spedUp, 1);
}

TEST_F(UIProgressInterfaceTest, AFinishedJobMayDestroyAnotherProducer) {
    AllowErrors(R"(has no effect "castSuccess")");
    ComponentJobQueueData& first = Work(90);
    const Ref<ComponentJobQueueData> other = &Work(90);
    // Finishing the first job destroys the second producer while the window is still working
    // through its list. The list must therefore cope with an entry that vanishes halfway.
    first.OnProduceFinish.Add(&window, [other] { other->Entity()->Destroy(); });
    Own("gem", 10);
    ASSERT_TRUE(window.Open({&first, other}, true));
    Press("#all-speed");
    EXPECT_FALSE(first.GotJob());
    Step(20);
}

}  // namespace
}  // namespace Tolvar::SDK
