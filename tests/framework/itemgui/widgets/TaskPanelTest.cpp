/*
 * Drives a TaskPanel over a bakery's job queue and checks what the player sees: the row of places,
 * the timer and the effect of spending gems. The fixture builds the labels, images and buttons by
 * hand, ties them to the panel with JSON and hands the panel its queue. Tests then change the
 * queue and call Refresh, or click a button, and read the row back as a string of letters.
 */
#include "itemgui/widgets/TaskPanel.h"

#include "engine/canvas/widgets/Button.h"
#include "engine/input/InputSource.h"
#include "engine/input/PressGuard.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/lists/GUIList.h"
#include "itemgui/TestItemGui.h"
#include "itemgui/widgets/TaskItem.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* Bakery = R"({"bakery": {"id": 1, "components": {"JOB": {"queueSlotsBasic": 3, "queueSlotsMax": 4,
    "recipeList": [{"item": "items#bread", "time": 60}, {"item": "items#cake", "time": 100}]}}}})";

class TaskPanelTest : public testing::Test, public TestItemGui {
protected:
    // The panel and its queue already exist here, because member initialisers run before this
    // body. The parts are made before the JSON that names them, and the panel gets its queue last,
    // once it is filled and open.
    TaskPanelTest() : TestItemGui(Bakery) {
        for (const char* label : {"#count", "#timer", "#empty", "#price"}) Part<Label>(label);
        for (const char* image : {"#picture", "#gem", "#icon"}) Part<Image>(image);
        Part<Button>("#hurry");
        parts["#current"] = &SceneObject::Create("current", &root);
        Part<Button>("#claim");
        Part<Button>("#unlock");
        parts["#slot"] =
            &Add<TaskItem>(R"({"iconImage": "#icon", "claimButton": "#claim", "unlockButton": "#unlock"})");
        Part<GUIList>("#slots");
        Fill(*parts["#slots"], R"({"prefab": "#slot"})");
        Fill(
            panel,
            R"({"currentJobCountText": "#count", "timerText": "#timer", "emptyText": "#empty", "speedUpPrice": "#price",
            "currentJobImage": "#picture", "speedUpPriceIcon": "#gem", "speedUpButton": "#hurry", "slotItemsList": "#slots",
            "currentJobPanel": "#current", "showDrop": true})");
        panel.Open();
        panel.Init(jobs);
    }
    /// A letter for each place: Empty, Queue, Drop, Locked.
    std::string Slots() {
        std::string states;
        for (const auto& slot : static_cast<GUIList*>(parts["#slots"])->Items<TaskItem>()) {
            // The letter is picked by the number of the state, so this string has to follow the
            // order of the enum's values.
            states += "EQDL"[static_cast<int>(slot->State())];
        }
        return states;
    }

    TaskPanel& panel = Add<TaskPanel>();
    Ref<ComponentJobQueueData> jobs = Make("bakery").GetData<ComponentJobQueueData>();
};

TEST_F(TaskPanelTest, ShowsWhatIsMadeAndWhatWaits) {
    EXPECT_EQ(Slots(), "EEEL");
    jobs->AddJob(Record("bread"));
    panel.Refresh();
    // The bread starts at once and leaves the row, so the three basic places shrink to two empty
    // ones before the locked fourth.
    EXPECT_EQ(Slots(), "EEL");
    EXPECT_EQ(static_cast<Label*>(parts["#timer"])->Text(), Language::SecToTime(60));
    jobs->AddJob(Record("cake"));
    jobs->AddJob(Record("cake"));
    // One cake more than the two places shown as empty. The queue still takes it, and the row
    // grows to one Q for each waiting cake.
    jobs->AddJob(Record("cake"));
    panel.Refresh();
    EXPECT_EQ(Slots(), "QQQL");
}

TEST_F(TaskPanelTest, GemsEndTheJob) {
    jobs->AddJob(Record("bread"));
    panel.Refresh();
    Own("gem", 100);
    auto& hurry = *static_cast<Button*>(parts["#hurry"]);
    InputSource hand;
    constexpr Vec2 Finger{100, 100};
    // Gives the guard a position to compare with. The press alone is no mistake; the click that
    // spends gems makes it one, and 40 steps later that is over.
    hand.Press(0, Finger);
    hand.Release(0);
    Step(2);
    EXPECT_FALSE(PressGuard::IsMistaken(Finger));
    hurry.Click();
    EXPECT_FALSE(jobs->GotJob());
    // With showDrop set, the finished bread takes one of the three basic places, which leaves two
    // empty.
    EXPECT_EQ(Slots(), "DEEL");
    EXPECT_TRUE(PressGuard::IsMistaken(Finger)) << "a double click must not pay for the next job";
    Step(40);
    EXPECT_FALSE(PressGuard::IsMistaken(Finger));
}

TEST_F(TaskPanelTest, OnlyTheUnlockButtonBuysASlot) {
    const auto gems = [] { return Items().ItemCount(Record("gem")->ID()); };
    Own("gem", 1000);
    static_cast<Button*>(parts["#claim"])->Click();
    EXPECT_EQ(gems(), 1000);
    static_cast<Button*>(parts["#unlock"])->Click();
    EXPECT_LT(gems(), 1000);
    EXPECT_EQ(Slots(), "EEEE");
}

TEST_F(TaskPanelTest, WithoutAQueueItCloses) {
    panel.Init(nullptr);
    EXPECT_THAT(TakeLog(), testing::HasSubstr("New JobData is null"));
    EXPECT_FALSE(panel.GetObject().IsActive());
}

}  // namespace
}  // namespace Tolvar::SDK
