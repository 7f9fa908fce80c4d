/*
 * Resizes a screen to wide, tall and nearly square shapes and checks that the room, scaled from
 * its 960 x 720, keeps a useful width in each.
 */
#include <gtest/gtest.h>

#include "engine/canvas/Rect.h"
#include "interior/TestRooms.h"

namespace Tolvar::SDK {
namespace {

TEST(RoomScreenLayout, MakesTheRoomAsLargeAsTheShapeOfTheScreenAllows) {
    TestRooms town;
    town.Write("screen.json", R"({"object": {
        "components": [{"type": "Rect"}, {"type": "RoomScreenLayout", "area": "#area", "room": "#room", "panel": "#panel"}],
        "children": [{"components": [{"type": "Rect", "key": "area"}]}, {"components": [{"type": "Rect", "key": "panel"}]},
                     {"name": "room", "components": [{"type": "Rect", "key": "room", "size": [960, 720]}]}]}})");
    SceneObject& screen = Assets::Get<Template>("screen")->Spawn();
    // The layout scales the room instead of resizing it, so the shown width is 960 times the
    // scale, read after one frame.
    const auto roomWidth = [&](Vec2 size) {
        screen.Find<Rect>()->SetSize(size);
        town.Step();
        return 960 * screen.Descendant("room")->LocalScale().x;
    };
    EXPECT_GT(roomWidth({1280, 720}), 900);
    // In a tall screen the width is the limit: at most 720 of the 960 can show.
    EXPECT_GT(roomWidth({720, 1280}), 700);
    EXPECT_GT(roomWidth({720, 810}), 400) << "half of a desktop";
}

}  // namespace
}  // namespace Tolvar::SDK
