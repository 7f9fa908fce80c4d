/*
 * Checks what a building site shows and what a tap on it does: the time left while it is being
 * built, then the opening, or first a dialog if a price is still owed. `Build` puts an unfinished
 * house and its view together by hand and starts 60 seconds of work. The listener keeps what the
 * GUI is asked to show, in `left` and `dialog`, and no window answers by itself.
 */
#include "entities/building/BuildViewController.h"

#include "entities/building/CCBuildingData.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/map/TestMapObjects.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

class BuildViewControllerTest : public testing::Test, public TestMapObjects {
protected:
    BuildViewControllerTest() {
        PlayerItems::Current()->AddItem(*Some("wood", 5), nullptr, ProcessMethod::NoCheck);
        GUIController::CallDialog.Add(&listener,
                                      [this](const GUIController::DialogRequest& shown) { dialog = shown.elements; });
        GUIController::CallProgressFull.Add(
            &listener,
            [this](const GUIController::Target&, const GUIController::Timer& timer) { left = timer.seconds; });
    }
    ~BuildViewControllerTest() override { dialog.clear(); }

    EntityBase& Build(ItemList price) {
        EntityBase& house = Make("house", {}, {.isComplete = false});
        SceneObject& view = house.ViewObjectCreate()->GetObject();
        // Answers each reference with the one ModeSwitcher, whatever name or type is asked for, so
        // "#modes" needs no real object of that key.
        struct Parts final : FieldContext {
            explicit Parts(ModeSwitcher& switcher) : modes(switcher) {}
            Object* Find(std::string_view, const Type&) override { return &modes; }
            ModeSwitcher& modes;
        } parts(view.Add<ModeSwitcher>());
        // Three empty entries, for the three modes that the tests meet.
        Fill(parts.modes, R"({"ModeObjects": [{}, {}, {}]})");
        auto& shown = view.Add<BuildViewController>();
        ReadFields(shown, *Json::Read(R"({"modes": "#modes"})").Map(), parts);
        // The fields are read before this, so that the controller has its switcher when it is set
        // up and the work starts.
        shown.Init(house, house.EntityData());
        EntityBuildingController::BuildStart(house, {.seconds = 60, .openingPrice = std::move(price)});
        return house;
    }
    static void Tap(const EntityBase& entity) { entity.GetData<ComponentMapObjectData>()->OnObjectSelect(); }
    static BuildViewController::Modes ModeOf(const EntityBase& entity) {
        return static_cast<BuildViewController::Modes>(entity.ViewObject()->Find<ModeSwitcher>()->Mode());
    }
    // Lets the 60 seconds from `Build` run out, then gives the view some frames to follow.
    void Finish() {
        PassTime(60);
        Step(10);
    }

    SceneObject& listener = SceneObject::Create("listener");
    GUIController::Elements dialog;
    int left = 0;
    using Modes = BuildViewController::Modes;
};

// With nothing owed, the first tap after the end opens the house without a dialog.
TEST_F(BuildViewControllerTest, ATapShowsTheTimeThenOpens) {
    const EntityBase& house = Build({});
    EXPECT_EQ(ModeOf(house), Modes::Building);
    Tap(house);
    EXPECT_EQ(left, 60);
    Finish();
    EXPECT_EQ(ModeOf(house), Modes::Completed);
    Tap(house);
    Step(20);
    EXPECT_EQ(ModeOf(house), Modes::Normal);
    EXPECT_TRUE(house.IsComplete());
    // Cleared, so that a timer shown by a tap on the finished house would be noticed.
    left = 0;
    Tap(house);
    EXPECT_EQ(left, 0);
}

// The button's action runs three times: twice in a row, and once more after the house has opened.
// Only the first may take wood, so 5 - 2 = 3 are left.
TEST_F(BuildViewControllerTest, TheLastPartsArePaidOnce) {
    const EntityBase& house = Build({Some("wood", 2)});
    Finish();
    Tap(house);
    ASSERT_EQ(dialog.size(), 2u);
    // Kept as a copy, so that it can run again like a second tap on the same button.
    const Action<> open = dynamic_cast<GUIController::ButtonDefault&>(*dialog.back()).Action;
    open();
    const auto site = CustomComponentsController::GetCustomComponent<CCBuildingData>(house);
    EXPECT_TRUE(site->Price().empty()) << "the game may be saved right now";
    open();
    Step(20);
    open();
    EXPECT_TRUE(house.IsComplete());
    EXPECT_EQ(PlayerItems::Current()->ItemCount("wood"), 3);
}

}  // namespace
}  // namespace Tolvar::SDK
