/*
 * Checks how the camera shows an object to the player and gives control back, and how a bubble
 * stays visible when its object is off the screen. A show moves and zooms the camera over many
 * frames, so the tests step far enough for it to arrive before they look at the result.
 */
#include "engine/physics/Shape.h"
#include "entities/map/ExShow.h"
#include "entities/Types.h"
#include "world/bubbles/BubbleBounded.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

class ShowingObjects : public CameraTest {
protected:
    ShowingObjects() { RegisterEntityTypes(); }

    static Ref<SceneObject> House(Vec3 position) {
        SceneObject& house = SceneObject::Create("house");
        house.SetPosition(position);
        house.Add<BoxShape>().SetSize({4, 1, 4});
        return &house;
    }
};

TEST_F(ShowingObjects, ThePlayersZoomReturnsAfterSeveralShows) {
    Load();
    const float zoom = Eye().GetZoom();
    const Ref<SceneObject> first = House({5, 0, 5}), second = House({-5, 0, 5});
    ExShow::ShowObject(first, first, {});
    Step(128);
    EXPECT_NEAR(Eye().GetZoom(), 0.28, 0.001);
    // Starts while the first show is still on, with the zoom at 0.28. The zoom from before both
    // shows must be remembered, for that is what the last check expects.
    ExShow::ShowObject(second, second, {});
    EXPECT_FALSE(GameCamera::GotPermissions(first));
    Step(128);
    // A click raised with false leaves the show running, one with true ends it.
    GameCamera::OnClick.Raise(false);
    EXPECT_EQ(ExShow::Target(), second);
    GameCamera::OnClick.Raise(true);
    Step(128);
    EXPECT_FALSE(ExShow::Target());
    EXPECT_NEAR(Eye().GetZoom(), zoom, 0.001);
}

TEST_F(ShowingObjects, ATapOnTheWayDoesNotEndTheShow) {
    Load();
    const Ref<SceneObject> house = House({15, 0, 15});
    // Returns the target as it is after the tap, so an empty result means that the tap has ended
    // the show.
    const auto tap = [this] {
        Press(Middle);
        Release();
        return ExShow::Target();
    };
    ExShow::ShowObject(house, house, {});
    // Ten steps leave the camera on its way, where a tap must not count; after 128 more it has
    // arrived, and the same tap ends the show.
    Step(10);
    EXPECT_EQ(tap(), house);
    Step(128);
    EXPECT_LT(Distance(GameCamera::PointCamera(), house->Position()), 1);
    EXPECT_FALSE(tap());
}

TEST_F(ShowingObjects, ABoundedBubbleStaysAtTheEdgeOfTheScreen) {
    Load();
    // 60 units along the camera's right axis lie beyond the right edge but at middle height, so
    // the bubble is held 32 pixels from the edge of 1280 and stays at 360.
    const Ref<SceneObject> house = House(GameCamera::PointCamera() + Eye().GetObject().RightAxis() * 60);
    SceneObject& bubble = SceneObject::Create("bubble", house.Get());
    bubble.Add<BubbleBounded>();
    Step();
    const Vec3 seen = GameCamera::Camera()->WorldToScreen(bubble.Position());
    EXPECT_NEAR(seen.x, 1280 - 32, 0.5);
    EXPECT_NEAR(seen.y, 360, 0.5);
    house->SetPosition(GameCamera::PointCamera());
    Step();
    EXPECT_EQ(bubble.Position(), house->Position());
}

}  // namespace
}  // namespace Tolvar::SDK
