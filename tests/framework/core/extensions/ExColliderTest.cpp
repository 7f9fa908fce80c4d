/*
 * Checks geometry helpers for rectangles, vectors, boxes and colliders, and tools that work on a
 * tree of scene objects. The rectangle and vector tests use plain values; the others make a
 * TestCore before their scene objects. The bounds test applies one box to a root and reads the new
 * sizes back from the components below it.
 */
#include "core/extensions/ExCollider.h"

#include "core/extensions/ExCamera.h"
#include "core/extensions/ExGameObject.h"
#include "core/extensions/ExRect.h"
#include "core/extensions/ExVectors.h"
#include "core/extensions/IEditableBounds.h"
#include "core/TestCore.h"
#include "engine/drawing/Camera.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/physics/Shape.h"

namespace Tolvar::SDK {
namespace {

TEST(ExRect, FitsBoxes) {
    using enum ExRect::ScaleMode;
    struct Case {
        Vec2 parent;
        ExRect::ScaleMode mode;
        Rectangle fitted;
    };
    // Pixel perfect scales by whole steps: 400 by 100 has room for 3.125 times the box, so it
    // takes 3; 400 by 20 has room for 0.625, so it takes a half. Original keeps the size and may
    // stick out: (20 - 64) / 2 = -22.
    for (const Case& c :
         {Case{{100, 100}, FitInParent, {{0, 25}, {100, 50}}}, Case{{20, 20}, Original, {{-22, -6}, {64, 32}}},
          Case{{400, 100}, FitInParentPixelPerfect, {{104, 2}, {192, 96}}},
          Case{{400, 20}, FitInParentPixelPerfect, {{184, 2}, {32, 16}}}}) {
        EXPECT_EQ(ExRect::FitInRect({{}, c.parent}, {64, 32}, c.mode), c.fitted) << c.parent.y;
    }
}

TEST(ExRect, JoinsAndIntersects) {
    const Rectangle a{{0, 0}, {4, 4}}, b{{3, -1}, {4, 2}};
    EXPECT_EQ(ExRect::GetOverlapArea(a, b), (Rectangle{{3, 0}, {1, 1}}));
    // Sharing an edge is no overlap here, unlike with the colliders below.
    EXPECT_FALSE(ExRect::GetOverlapArea(a, ExRect::Right(a)));
    std::optional<Rectangle> all;
    // The first part fills the empty optional; the second stretches it left to x 1 and down to y
    // 6.
    for (const Rectangle& part : {b, ExRect::Down(ExRect::Padding(a, 1), 3)}) ExRect::Encapsulate(all, part);
    EXPECT_EQ(all, (Rectangle{{1, -1}, {6, 7}}));
}

TEST(ExVectors, RoundsToIntegers) {
    const Vec3 v{2.5f, 3.5f, -2.5f};
    // Halves go to the even neighbour: 2.5 gives 2, 3.5 gives 4.
    EXPECT_EQ(ExVectors::RoundToInt(v), (ExVectors::Vec3Int{2, 4, -2}));
    EXPECT_EQ(ExVectors::FloorToInt(v), (ExVectors::Vec3Int{2, 3, -3}));
    EXPECT_EQ(ExVectors::DeserializeAsVector3(*ExVectors::Serialize(v)), v);
}

TEST(ExCollider, IntersectsBoxesThatTouch) {
    TestCore core;
    BoxShape &a = SceneObject::Create("a").Add<BoxShape>(), &b = SceneObject::Create("b").Add<BoxShape>();
    b.GetObject().SetPosition({1, 0, 0.5f});
    // a ends at x 0.5, where b begins, so the shared box has no width but still counts.
    EXPECT_EQ(ExCollider::GetIntersect(a, b), (Bounds{{0.5f, 0, 0.25f}, {0, 1, 0.5f}}));
    b.SetCenter({9, 0, 0});
    EXPECT_FALSE(ExCollider::GetIntersectFact(a, b));
    EXPECT_TRUE(b.Contains(ExCollider::GetRandomPoint(&b)));
    // With both flags set, the object's own x of 1 is left out: the point lies around the centre
    // 9, not 10.
    EXPECT_NEAR(ExCollider::GetRandomPoint(&b, true, true).x, 9, 0.5f);
    // Height is ignored, and flush sides count as inside.
    EXPECT_TRUE(ExCollider::IsInside(Bounds{{0, 50, 0}, {2, 1, 1}}, Bounds{{}, {2, 2, 2}}));
    EXPECT_FALSE(ExCollider::IsInside(Bounds{{0.5f, 0, 0}, {2, 1, 1}}, Bounds{{}, {2, 2, 2}}));
}

TEST(ExCamera, ProjectsOntoAnyPlane) {
    TestCore core;
    Camera& camera = SceneObject::Create("camera").Add<Camera>();
    EXPECT_EQ(ExCamera::PointRaycast(camera, {1, 2, 3}, {{0, 0, 7}, Forward}), (Vec3{1, 2, 7}));
    const Ray ray = ExCamera::ViewportPointToRayEx(camera, {0.5f, 1});
    EXPECT_LT(Distance(ray.At(camera.FarPlane()), {0, camera.Size(), 0}), 0.01f);
}

TEST(IEditableBounds, ResizesTheWholeHierarchy) {
    TestCore core;
    SceneObject& root = SceneObject::Create("root");
    SceneObject& child = SceneObject::Create("child", &root);
    const auto& capsule = child.Add<CapsuleShape>();
    child.SetActive(false);
    // The capsule sits on an inactive child and isn't counted here, yet ApplyToChildren resizes it
    // below.
    EXPECT_FALSE(IEditableBounds::GotChildren(root));
    const auto& box = root.Add<BoxShape>();
    IEditableBounds::ApplyToChildren({{1, 0, 0}, {3, 2, 4}, true, &root, IEditableBounds::RootFlipMode::Rotate});
    // Rotate swaps x and z, and the centre rises by half the height so that the box stands on y 0.
    EXPECT_EQ(box.Size(), (Vec3{4, 2, 3}));
    EXPECT_EQ(box.Center(), (Vec3{1, 1, 0}));
    EXPECT_EQ(capsule.Radius(), 5);

    SceneObject& fence = SceneObject::Create("fence");
    const auto& obstacle = fence.Add<NavObstacle>();
    EXPECT_TRUE(IEditableBounds::GotChildren(fence));
    IEditableBounds::ApplyToChildren({{1, 0, 0}, {3, 0, 4}, true, &fence, IEditableBounds::RootFlipMode::Rotate});
    // A height of 0 becomes 0.1, which puts the centre at 0.05.
    EXPECT_EQ(obstacle.Size(), (Vec3{4, 0.1f, 3}));
    EXPECT_EQ(obstacle.Center(), (Vec3{1, 0.05f, 0}));
}

TEST(ExGameObject, FindsNamesAndCopiesComponents) {
    TestCore core;
    SceneObject& root = SceneObject::Create("Root");
    SceneObject::Create("Button", &root).SetActive(false);
    SceneObject::Create("Button", &SceneObject::Create("Panel", &root));
    // The search passes over the inactive Button directly under the root and goes down to the one
    // in the Panel.
    const Ref<SceneObject> button = ExGameObject::FindChildGameObject(root, "Button");
    EXPECT_EQ(ExGameObject::NameInHierarchy(button.Get()), "Root.Panel.Button");
    auto& model = root.Add<BoxShape>();
    model.SetSize({1, 2, 3});
    EXPECT_EQ(ExGameObject::AddComponent(*button, model).Size(), model.Size());
    EXPECT_FALSE(ExComponent::CopyValues(root.Add<SphereShape>(), model));
}

}  // namespace
}  // namespace Tolvar::SDK
