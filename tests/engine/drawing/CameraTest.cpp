/*
 * Checks how a camera converts between world, screen, canvas and ray, in both projections, and
 * which camera counts as the main one. Screen points carry their depth in z, which is what lets
 * `ScreenToWorld` find the way back. Most comparisons go through `Near`, since the matrices round.
 */
#include "engine/drawing/Camera.h"

#include "engine/drawing/Texture.h"
#include "engine/physics/Physics.h"
#include "engine/TestEngine.h"

namespace Engine {
namespace {

constexpr float Pixel = 0.02f;  // rounding stays far below one pixel

// Returning a result instead of a bool lets a failed check print both points.
testing::AssertionResult Near(Vec3 a, Vec3 b, float most = 1e-3f) {
    if (Distance(a, b) <= most) return testing::AssertionSuccess();
    return testing::AssertionFailure() << fmt::format("({}, {}, {}) and ({}, {}, {})", a.x, a.y, a.z, b.x, b.y, b.z);
}

TEST(Camera, PointsPassThroughAllSpacesAndBack) {
    TestEngine engine;
    Camera& game = SceneObject::Create("game").Add<Camera>();
    game.GetObject().SetPosition({-20, 30, -20});
    game.GetObject().SetRotation(Quaternion::Euler({45, 45, 0}));
    Camera& interface = SceneObject::Create("interface").Add<Camera>();
    interface.GetObject().SetPosition({500, 0, -10});
    SceneObject& canvas = SceneObject::Create("canvas");
    canvas.SetPosition({500, 0, 0});
    // The canvas lies 10 units ahead of the interface camera and is scaled down a hundredfold, so
    // a mix-up of canvas units and world units cannot pass unnoticed.
    canvas.SetLocalScale({0.01f, 0.01f, 0.01f});

    for (const bool gameIsFlat : {true, false}) {
        for (const bool interfaceIsFlat : {true, false}) {
            SCOPED_TRACE(fmt::format("orthographic: game {}, interface {}", gameIsFlat, interfaceIsFlat));
            game.SetOrthographic(gameIsFlat);
            interface.SetOrthographic(interfaceIsFlat);
            // The last two lie beside the picture.
            for (const Vec3 point : {Vec3{1, 0, 1}, Vec3{-7, 2, 3}, Vec3{60, 0, 2}, Vec3{3, 0, -60}}) {
                const Vec3 screen = game.WorldToScreen(point);
                EXPECT_TRUE(Near(game.ScreenToWorld(screen), point));
                // The result is in the canvas's own space and needs `ToWorld` before another
                // camera call can use it.
                const Vec3 onCanvas = interface.ScreenToPlane({screen.x, screen.y}, canvas);
                const Vec3 canvasWorld = canvas.ToWorld().Point(onCanvas);
                const Vec3 back = interface.WorldToScreen(canvasWorld);
                // The depth in `back` was measured from the other camera, so it is replaced and
                // only x and y are compared.
                EXPECT_TRUE(Near({back.x, back.y, screen.z}, screen, Pixel));
                const Ray ray = game.ScreenRay({back.x, back.y});
                // The dot product is the distance along the ray to the spot nearest the point. If
                // the ray passes through the point, the two are the same.
                EXPECT_TRUE(Near(ray.At(Dot(point - ray.origin, ray.direction)), point, 0.01f));
            }
        }
    }
}

TEST(Camera, PicksTheFrontOneOfTwoBehindEachOther) {
    TestEngine engine;
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
    camera.GetObject().SetRotation(Quaternion::Euler({45, 45, 0}));
    // Going back along its own axis keeps the camera aimed at the origin, 40 units away.
    camera.GetObject().SetPosition(camera.GetObject().ForwardAxis() * -40);
    const auto place = [](const char* name, Vec3 position) {
        SceneObject& object = SceneObject::Create(name);
        object.SetPosition(position);
        object.Add<BoxShape>().SetSize({2, 4, 2});
    };
    // The hidden box is made first, so hits in order of creation would fail the test.
    place("hidden", {2, 0, 2});
    place("front", {0, 0, 0});
    for (const bool isFlat : {true, false}) {
        camera.SetOrthographic(isFlat);
        const Vec3 top = camera.WorldToScreen({0, 1.9f, 0});
        const std::vector<RayHit> hits = Physics::RaycastAll(camera.ScreenRay({top.x, top.y}));
        ASSERT_EQ(hits.size(), 2u);
        EXPECT_EQ(hits[0].shape->Name(), "front");
        EXPECT_EQ(hits[1].shape->Name(), "hidden");
    }
}

TEST(Camera, ScreenPointsCountFromTheLowerLeftOfItsTarget) {
    TestEngine engine;
    const Owned<Texture> texture = MakeOwned<Texture>(Gpu::Texture(400, 200));
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
    camera.SetTarget(texture);
    // The size is half the height of the picture, so 2 units fill 200 pixels and one unit is 100.
    // The width of 400 pixels then shows x from -2 to 2.
    camera.SetSize(1);
    EXPECT_TRUE(Near(camera.WorldToScreen({-2, -1, 7}), {0, 0, 7}));
    EXPECT_TRUE(Near(camera.WorldToScreen({1, 0, 7}), {300, 100, 7}));
    // The right half is a square of 200 pixels that starts at x = 200. It shows x from -1 to 1,
    // and screen points still count from the corner of the whole target.
    camera.SetViewport({{0.5f, 0}, {0.5f, 1}});
    EXPECT_TRUE(Near(camera.WorldToScreen({-1, 1, 7}), {200, 200, 7}));
    EXPECT_TRUE(Near(camera.ScreenToWorld({400, 0, 7}), {1, -1, 7}));
    camera.GetObject().SetPosition({5, 0, 0});
    EXPECT_TRUE(Near(camera.WorldToScreen({5, 0, 7}), {300, 100, 7})) << "an old matrix after a move";
}

TEST(Camera, MainIsTheActiveOneWithTheTag) {
    TestEngine engine;
    EXPECT_FALSE(Camera::Main());
    SceneObject::Create("other").Add<Camera>();
    SceneObject& off = SceneObject::Create("off");
    off.SetTag("MainCamera");
    // The tag alone is not enough: a disabled camera must be passed over.
    off.Add<Camera>().SetEnabled(false);
    EXPECT_FALSE(Camera::Main());
    SceneObject& main = SceneObject::Create("main");
    main.SetTag("MainCamera");
    main.Add<Camera>();
    EXPECT_EQ(Camera::Main()->Name(), "main");
}

}  // namespace
}  // namespace Engine
