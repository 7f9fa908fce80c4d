/*
 * Checks how the room list window picks its first room, turns between rooms and answers its main
 * button. The fixture spawns a screen with the window inactive, loads the interiors and steps
 * twice. After that a test opens the window, presses buttons and steps until a room has loaded.
 * The state is read back from the mode of the window's ModeSwitcher.
 */
#include "interior/windows/UIRoomList.h"

#include <gtest/gtest.h>

#include "engine/canvas/widgets/Button.h"
#include "gui/windows/GUIManager.h"
#include "interior/TestRooms.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

class RoomListWindow : public testing::Test, public TestRooms {
protected:
    using enum UIRoomList::RoomState;

    RoomListWindow() {
        Write("screen.json",
              R"({"object": {"components": [{"type": "Rect"}, {"type": "Canvas"}, {"type": "GUIManager"}],
            "children": [{"active": false, "components": [{"type": "Rect"},
                {"type": "UIRoomList", "showButton": "#show", "nameRoom": "#name", "stateSwitch": "#state",
                 "preview": "#preview", "leftArrow": "#left", "rightArrow": "#right"},
                {"type": "ModeSwitcher", "key": "state", "ModeObjects": [{}, {}, {}, {}, {}]}], "children": [
                {"components": [{"type": "InteriorView", "key": "preview"}]},
                {"components": [{"type": "Rect"}, {"type": "Label", "key": "name"}]},
                {"name": "show", "components": [{"type": "Rect"}, {"type": "Button", "key": "show"}]},
                {"name": "left", "components": [{"type": "Rect"}, {"type": "Button", "key": "left"}]},
                {"name": "right", "components": [{"type": "Rect"}, {"type": "Button", "key": "right"}]}]}]}})");
        Assets::Get<Template>("screen")->Spawn();
        Fill(Interiors(), R"({"level": 0})");
        Step(2);
    }

    static UIRoomList& Window() { return *GUIManager::GetWindow<UIRoomList>(); }
    // The cast checks nothing, so the switcher's mode numbers have to follow the order of
    // RoomState.
    static UIRoomList::RoomState State() {
        return static_cast<UIRoomList::RoomState>(Window().Find<ModeSwitcher>()->Mode());
    }
    static bool IsShown(const char* button) { return Window().GetObject().Child(button)->IsActive(); }
    static void Press(const char* button) { Window().GetObject().Child(button)->Find<Button>()->Click(); }
};

TEST_F(RoomListWindow, TurnsThroughTheRoomsAndDoesntEnterALockedOne) {
    // Without a stage, the locked attic would count as completed.
    RoomData& attic = *Interiors().GetRoomByName("attic")->Data();
    attic.Items = Kitchen().Data()->Items;
    attic.defaultVariant = "v0";
    attic.itemGroups = {Kitchen().Data()->itemGroups[2]};
    attic.stages = {StageOf("sofa")};
    // The window is expected to start at a room whose stage can be paid for, so this price has to
    // keep the attic from being that room.
    attic.stages[0].price = {MakeShared<Item>(Item::CoinID(), 99)};
    Interiors().GetRoomByName("attic")->ToDefaultState();
    ASSERT_TRUE(Window().Open());
    Step(40);
    EXPECT_EQ(State(), Ready) << "it starts at the room with a stage that the player can pay for";
    // The test doesn't rely on the order of the rooms. With the kitchen in front, the attic lies
    // to the right and the left arrow has nowhere to lead.
    const bool isKitchenFirst = Interiors().Rooms().front().Get() == &Kitchen();
    const char *toAttic = isKitchenFirst ? "right" : "left", *toKitchen = isKitchenFirst ? "left" : "right";
    EXPECT_FALSE(IsShown(toKitchen));

    Press(toAttic);
    EXPECT_EQ(State(), Loading);
    Step(10);
    EXPECT_EQ(State(), Locked);
    EXPECT_FALSE(IsShown(toAttic));
    Press("show");
    EXPECT_TRUE(Window().IsOpened());

    // No step runs between these presses, so each one comes before the previous room has had time
    // to load. The state must end up as that of the kitchen, not as Locked from the attic passed
    // on the way.
    Press(toKitchen);
    Press(toAttic);
    Press(toKitchen);
    Step(10);
    EXPECT_EQ(State(), Ready);
}

TEST_F(RoomListWindow, StartsAtAWaitingRewardAndGivesOneForEachPress) {
    for (const char* stage : {"junk", "floor", "sofa"}) Pick(stage);
    Step(80);
    ASSERT_TRUE(Window().Open());
    Step(40);
    EXPECT_EQ(State(), Completed);
    // The first press brings the coins to 10 and the second adds 5, so one press must not hand out
    // both rewards.
    for (const int coins : {10, 15}) {
        Press("show");
        Step(10);
        EXPECT_EQ(Coins(), coins);
    }
}

}  // namespace
}  // namespace Tolvar::SDK
