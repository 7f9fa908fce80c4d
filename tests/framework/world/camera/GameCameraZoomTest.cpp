/*
 * Checks how fingers, the wheel and calls by the game change the zoom, where 0 is the closest view
 * and 1 the farthest. PinchFrom puts two fingers down, PinchTo moves them, and LetGo lifts them
 * and waits until the view has settled. Several tests remember a ground point under a finger or
 * the pointer and look for it there again, which fails if zooming and scrolling don't fit
 * together. The levels a zoom may come to rest on are passed to Load as extra camera settings.
 */
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

class CameraZoomTest : public CameraTest {
protected:
    void PinchFrom(Vec2 a, Vec2 b) {
        // Both fingers go down before the next frame, so the camera doesn't see a press with one
        // finger first.
        hand.Press(0, a);
        hand.Press(1, b);
        Step(2);
    }
    void PinchTo(Vec2 a, Vec2 b) {
        hand.Move(0, a);
        hand.Move(1, b);
        Step();
    }
    void LetGo() {
        hand.Release(0);
        hand.Release(1);
        Step(2 * 64);
    }
};

// Tests begin at 0.5, and ZoomLevel::Close and Far lead to 0.2 and 0.8. The 0.6 shows that
// UseForSnapping counts: if it were a level to rest on, going outwards from 0.5 would end there
// and not at 0.8.
constexpr const char* Levels =
    R"(, "ZoomLevels": [{"Value": 0.2}, {"Value": 0.5}, {"Value": 0.8}, {"Value": 0.6, "UseForSnapping": false},
        {"Value": 0.2}])";

TEST_F(CameraZoomTest, TheGroundStaysUnderBothFingers) {
    Load();
    PinchFrom({500, 300}, {700, 400});
    const Vec3 first = GameCamera::PointScreen2World({500, 300}), second = GameCamera::PointScreen2World({700, 400});
    PinchTo({350, 250}, {750, 450});
    EXPECT_LT(Distance(GameCamera::PointScreen2World({350, 250}), first), 0.01f);
    EXPECT_LT(Distance(GameCamera::PointScreen2World({750, 450}), second), 0.01f);

    // Also from the closest view outwards, and when the fingers meet.
    PinchTo({100, 100}, {1200, 700});
    EXPECT_EQ(Eye().GetZoom(), 0);
    PinchTo({300, 210}, {1000, 600});
    EXPECT_GT(Eye().GetZoom(), 0.2f);
    // The distance between the fingers becomes 0 here and 200 in the next line. A plain ratio of
    // the two would divide by zero and leave a zoom that isn't finite.
    PinchTo({600, 400}, {600, 400});
    PinchTo({500, 400}, {700, 400});
    EXPECT_TRUE(std::isfinite(Eye().GetZoom()));
    LetGo();
}

TEST_F(CameraZoomTest, APinchSwingsOnToTheNextLevel) {
    struct Case {
        const char* name;
        float distance, last, level;  // of the fingers
    };
    // The fingers start 200 pixels apart. What counts is the direction of the movement, not the
    // nearest level: from 200 to 190 and 180 the zoom hardly leaves 0.5, yet it swings on to 0.8.
    // Pinching far beyond the outermost levels still ends on them.
    for (const Case& c : {Case{"closer", 220, 230, 0.2f}, Case{"as close as it goes", 1000, 1100, 0.2f},
                          Case{"farther", 190, 180, 0.8f}, Case{"far out", 20, 10, 0.8f}}) {
        SCOPED_TRACE(c.name);
        // Loading anew puts the zoom back to 0.5, from where both directions have a level left.
        Load(Levels);
        ASSERT_FLOAT_EQ(Eye().GetZoom(), 0.5f);
        PinchFrom({500, 360}, {700, 360});
        PinchTo({500, 360}, {500 + c.distance, 360});
        PinchTo({500, 360}, {500 + c.last, 360});
        Step(9);  // resting says nothing about the direction
        LetGo();
        EXPECT_FLOAT_EQ(Eye().GetZoom(), c.level);
    }
}

TEST_F(CameraZoomTest, WithoutSnappingAPinchReturnsToTheRangeOfTheLevels) {
    Load(R"(, "ZoomLevels": [{"Value": 0.2, "UseForSnapping": false}, {"Value": 0.5, "UseForSnapping": false},
        {"Value": 0.8, "UseForSnapping": false}, {"Value": 0.5, "UseForSnapping": false},
        {"Value": 0.5, "UseForSnapping": false}])");
    PinchFrom({500, 360}, {700, 360});
    // From 200 to 190 pixels the zoom stays between the smallest level, 0.2, and the largest, 0.8,
    // so it is kept as it is. From 200 to 10, further down, it goes beyond and comes back to 0.8.
    PinchTo({500, 360}, {690, 360});
    const float pinched = Eye().GetZoom();
    LetGo();
    EXPECT_FLOAT_EQ(Eye().GetZoom(), pinched);
    PinchFrom({500, 360}, {700, 360});
    PinchTo({500, 360}, {510, 360});
    LetGo();
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.8f);
}

TEST_F(CameraZoomTest, WhatWasPinchedStaysInItsPlaceMeanwhile) {
    Load(Levels);
    const Vec2 middle{900, 500};
    PinchFrom({850, 500}, {950, 500});
    const Vec3 held = GameCamera::PointScreen2World(middle);
    // The fingers move apart evenly, so their middle stays at 900 and the ground below it must
    // stay as well. It also has to hold while one finger is still down for three frames and while
    // the zoom swings on to its level.
    PinchTo({800, 500}, {1000, 500});
    // Hardly anybody lifts two fingers at once.
    hand.Release(1);
    Step(3);
    hand.Release(0);
    Step(2 * 64);
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.2f);
    EXPECT_LT(Distance(GameCamera::PointScreen2World(middle), held), 0.01f);
}

TEST_F(CameraZoomTest, ThingsAreAsLargeOnATallScreen) {
    Load();
    const auto pixelsOfAUnit = [] {
        return Distance(GameCamera::Camera()->WorldToScreen({1, 0, 0}), GameCamera::Camera()->WorldToScreen({}));
    };
    const float wide = pixelsOfAUnit();
    // The shorter side has 720 pixels before and after, and a unit of ground keeps its length in
    // pixels.
    Screen::Resize({720, 1280});
    Step(2);
    EXPECT_NEAR(pixelsOfAUnit(), wide, 0.1f);
    PinchFrom({300, 500}, {400, 500});
    const Vec3 first = GameCamera::PointScreen2World({300, 500});
    PinchTo({290, 500}, {410, 500});
    EXPECT_LT(Distance(GameCamera::PointScreen2World({290, 500}), first), 0.01f);
    LetGo();
}

TEST_F(CameraZoomTest, OneNotchIsOneLevelTowardsThePointer) {
    Load(Levels);
    const Vec2 pointer{900, 500};
    hand.Move(0, pointer);
    Step();
    const Vec3 held = GameCamera::PointMouse();
    struct Case {
        const char* name;
        float steps, level;
    };
    // Negative steps lead outwards. Half notches add up: the first 0.5 changes nothing, the second
    // completes a level from 0.8 to 0.5. Steps beyond the last level are lost: two at once from
    // 0.5 stop at 0.2, and one back is enough to return to 0.5.
    for (const Case& c : {Case{"out", -1, 0.8f}, Case{"at the end", -1, 0.8f}, Case{"half a notch", 0.5f, 0.8f},
                          Case{"the other half", 0.5f, 0.5f}, Case{"two at once", 2, 0.2f}, Case{"back", -1, 0.5f}}) {
        SCOPED_TRACE(c.name);
        hand.Wheel(c.steps);
        for (int i = 0; i < 64; ++i) {
            Step();
            // Checked in every frame, as the point under the pointer must not drift while the zoom
            // is under way either.
            ASSERT_LT(Distance(GameCamera::PointMouse(), held), 0.01f);
        }
        EXPECT_FLOAT_EQ(Eye().GetZoom(), c.level);
    }

    GameCamera::Block(&Eye().GetObject(), Restrictions::Zoom);
    hand.Wheel(1);
    Step(64);
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.5f) << "restricted";
    PinchFrom({500, 300}, {700, 400});
    PinchTo({450, 280}, {750, 420});
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.5f) << "with two fingers, too";
    LetGo();
    // Lifted before the pointer goes to the button, so that now the interface alone keeps the
    // wheel from zooming.
    GameCamera::Unblock(&Eye().GetObject());
    hand.Move(0, OnButton);
    hand.Wheel(1);
    Step(64);
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.5f) << "over the interface";
}

TEST_F(CameraZoomTest, TheGameZooms) {
    Load(Levels);
    // Values beyond the range are cut off, so 1.7 aims at 1. The player's zooming is restricted
    // until the game's zoom has ended.
    Eye().Zoom(1.7f);
    Step(10);
    EXPECT_EQ(Eye().ZoomTarget(), 1);
    EXPECT_TRUE(GameCamera::IsRestricted(Restrictions::Zoom)) << "the player waits";
    // With `true` it zooms at once, without a frame in between, and so also ends the running zoom
    // and its restriction.
    Eye().Zoom(ZoomLevel::Close, true);
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.2f);
    EXPECT_FALSE(GameCamera::IsRestricted(Restrictions::Zoom));
    Eye().Zoom(ZoomLevel::Far);
    Step(66);
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.8f);
    EXPECT_FLOAT_EQ(Eye().ZoomTarget(), 0.8f);

    Eye().Zoom(std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(TakeLog(), "Trying to set zoom to nan");
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.8f);
}

TEST_F(CameraZoomTest, FarthestIsWhatTheBorderHolds) {
    Load(R"(, "limitZoomToBorders": true)", R"(, "Size": [32, 32])");
    Eye().Zoom(1, true);
    // A camera's size is half the height it sees. The border reaches 16 units to each side, and 16
    // * 9 / 16 is 9. On a square screen the height becomes the limit: seen at 45 degrees, 16 units
    // of ground shrink to about 11.3.
    EXPECT_FLOAT_EQ(GameCamera::Camera()->Size(), 9) << "16 units to each side on a screen of 16:9";
    Screen::Resize({720, 720});
    Step(2);
    EXPECT_NEAR(GameCamera::Camera()->Size(), 16 * std::sqrt(0.5f), 0.01f) << "the ground is seen shortened";
}

TEST_F(CameraZoomTest, APinchLeavesTheGamesZoomAlone) {
    Load(Levels);
    Eye().Zoom(ZoomLevel::Far);
    Step(6);
    // The fingers arrive while the game's zoom is running. They neither stop it nor start a swing
    // to another level when they are lifted.
    PinchFrom({500, 300}, {700, 400});
    Step(20);
    LetGo();
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 0.8f);
    EXPECT_FALSE(GameCamera::IsRestricted(Restrictions::Zoom));
}

TEST_F(CameraZoomTest, TheHeightOfAPositionSetsTheZoom) {
    Load();
    Eye().SetZoomMinMax(2, 10);
    // The range from 2 to 10 spans 8, and 4 units back along the view give half of it, 0.5. A
    // position on the ground leaves the zoom alone, and one far above goes beyond 1 for a moment
    // before it settles there.
    Eye().MoveTo(GameCamera::ScrollMod().Normalized() * -4);
    EXPECT_NEAR(Eye().GetZoom(), 0.5f, 0.001f);
    Eye().MoveTo({1, 0, 1});
    EXPECT_NEAR(Eye().GetZoom(), 0.5f, 0.001f);
    Eye().MoveTo({0, 100, 0});
    EXPECT_GT(Eye().GetZoom(), 1);
    Step(70);
    EXPECT_FLOAT_EQ(Eye().GetZoom(), 1);
}

}  // namespace
}  // namespace Tolvar::SDK
