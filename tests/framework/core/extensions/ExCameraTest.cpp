/*
 * Checks the rays that lead from the screen into the scene, the projection of points along the
 * camera's view, and a sprite's place in its texture. The pointer test goes full circle: it turns
 * a pointer position into a ray and projects points of that ray back onto the screen. The pointer
 * is moved before the core is stepped, and its position is read after.
 */
#include "core/extensions/ExCamera.h"

#include "core/extensions/ExSprites.h"
#include "core/TestCore.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Sprite.h"
#include "engine/input/InputSource.h"
#include "engine/input/Screen.h"

namespace Tolvar::SDK {
namespace {

TEST(ExCamera, TheRayThroughThePointerComesFromFarAway) {
    TestCore core;
    InputSource hand;
    Screen::Resize({400, 200});
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
    camera.GetObject().SetPosition({-20, 30, -20});
    camera.GetObject().SetRotation(Quaternion::Euler({45, 45, 0}));
    camera.SetSize(0.05f);
    hand.Move(0, {300, 50});
    core.Step();
    EXPECT_EQ(ExCamera::MouseViewport(), (Vec2{0.75f, 0.25f}));

    for (const bool isFlat : {true, false}) {
        SCOPED_TRACE(isFlat);
        camera.SetOrthographic(isFlat);
        const Ray ray = ExCamera::MouseRay(camera);
        // MouseRay itself has raised the size from 0.05 to 3; the second pass starts with 3.
        EXPECT_EQ(camera.Size(), 3) << "it showed next to nothing";
        for (const float distance : {0.0f, 100.0f}) {
            const Vec3 seen = camera.WorldToScreen(ray.At(distance));
            EXPECT_NEAR(seen.x, 300, 0.1f);
            EXPECT_NEAR(seen.y, 50, 0.1f);
            // The ray starts on the far plane and runs towards the camera, so the depth shrinks by
            // the distance. In perspective this ray is slanted and loses less depth than that.
            if (isFlat || distance == 0) EXPECT_NEAR(seen.z, camera.FarPlane() - distance, 0.1f);
        }
    }
}

TEST(ExCamera, FindsTheGroundBehindAPointAndBeforeIt) {
    TestCore core;
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
    camera.GetObject().SetRotation(Quaternion::Euler({45, 0, 0}));
    const auto isNear = [](Vec3 a, Vec3 b) { return Distance(a, b) < 1e-4f; };
    // Looking down at 45 degrees, the view falls 2 while it goes 2 forward, from z 3 to 5. A point
    // below the ground goes back to z 1 instead.
    EXPECT_TRUE(isNear(ExCamera::PointRaycast(camera, {1, 2, 3}), {1, 0, 5}));
    EXPECT_TRUE(isNear(ExCamera::PointRaycast(camera, {1, -2, 3}), {1, 0, 1}));
    camera.GetObject().SetRotation({});
    EXPECT_TRUE(isNear(ExCamera::PointRaycast(camera, {1, 2, 3}), {1, 2, 3})) << "it looks along the ground";
}

TEST(ExSprites, KeepNeighboursInTheAtlasOut) {
    TestCore core;
    const Owned<Texture> atlas = MakeOwned<Texture>(Gpu::Texture(128, 64));
    const Owned<Sprite> sprite = Sprite::Make(*atlas, {{16, 16}, {32, 32}}, 100, {});
    EXPECT_EQ(ExSprites::UVs(sprite), (Rectangle{{0.125f, 0.25f}, {0.25f, 0.5f}}));
    // The inset of 2 pixels counts on both sides: (16 + 2) / 128 = 0.140625 and (32 - 4) / 128 =
    // 0.21875.
    EXPECT_EQ(ExSprites::UVs(sprite, {2, 2}), (Rectangle{{0.140625f, 0.28125f}, {0.21875f, 0.4375f}}));
    EXPECT_EQ(ExSprites::UVs(nullptr, {2, 2}), (Rectangle{{0, 0}, {1, 1}}));
}

}  // namespace
}  // namespace Tolvar::SDK
