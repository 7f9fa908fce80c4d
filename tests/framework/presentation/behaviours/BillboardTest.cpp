/*
 * Tests how billboards turn and scale an object to suit the main camera. The camera is pitched,
 * turned and rolled, and the tests compare the tree's angles and scale with worked-out values.
 * Some call the rotation directly, and others add a component and check that it reacts to a new
 * parent, to switching on or to a frame.
 */
#include "presentation/behaviours/Billboard.h"

#include "engine/drawing/Camera.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

class Billboards : public testing::Test {
protected:
    Billboards() {
        camera.SetTag("MainCamera");
        camera.Add<Camera>();
        camera.SetRotation(Quaternion::Euler({60, 45, 10}));
    }
    static void ExpectNear(Vec3 a, Vec3 b) { EXPECT_LT(Distance(a, b), 1e-3f) << a.x << ", " << a.y << ", " << a.z; }

    TestEngine engine;
    // The order of the members matters: the engine and the scene must exist before the objects are
    // created.
    Scene& scene = Scenes::Create("scene");
    SceneObject& camera = SceneObject::Create("camera");
    SceneObject& tree = SceneObject::Create("tree");
};

TEST_F(Billboards, TurnLikeTheCameraWithoutItsRoll) {
    struct Case {
        const char* name;
        BillboardRotation how;
        Vec3 angles, scale;
    };
    // The cases share the tree, so each starts from the scale left by the one before. The height
    // of 5 must give way to one that follows the width.
    tree.SetLocalScale({2, 5, 3});
    for (const Case& c :
         {Case{"leans back", {}, {60, 45, 0}, {2, 2, 3}},
          Case{"upright, as high as it is wide on the screen", {.vertical = true}, {0, 45, 0}, {2, 4, 3}},
          Case{"flipped by its scale", {.flip = true, .flipWithScale = true}, {60, 45, 0}, {-2, 2, 3}},
          Case{"shows its front again", {}, {60, 45, 0}, {2, 2, 3}},
          Case{"shows its back", {.flip = true}, {300, 225, 0}, {2, 2, 3}},
          Case{"shows its back upright", {.flip = true, .vertical = true}, {0, 225, 0}, {2, 4, 3}}}) {
        SCOPED_TRACE(c.name);
        Billboard::ApplyBillboardRotation(tree, c.how);
        ExpectNear(tree.Rotation().ToEuler(), c.angles);
        ExpectNear(tree.LocalScale(), c.scale);
    }
}

TEST_F(Billboards, TurnAgainWithAnotherParentAndRememberThatTheyWereMirrored) {
    tree.Add<Billboard>();
    SceneObject& hill = SceneObject::Create("hill");
    hill.SetRotation(Quaternion::Euler({0, 90, 0}));
    tree.SetParent(&hill, SceneObject::Keep::LocalPlace);
    // The hill's turn of 90 degrees would have carried the tree along, so the billboard must have
    // turned it back without a frame.
    ExpectNear(tree.Rotation().ToEuler(), {60, 45, 0});

    tree.SetLocalScale({-1, 1, 1});
    tree.SetActive(false);
    tree.SetActive(true);
    ExpectNear(tree.LocalScale(), {-1, 1, 1});
}

TEST_F(Billboards, AreFlippedAtRandomByTheirPlaceAlone) {
    Billboard& billboard = tree.Add<Billboard>();
    billboard.FlipRandom = true;
    int flipped = 0;
    for (int i = 0; i < 100; ++i) {
        tree.SetPosition({static_cast<float>(i) * 0.37f, 0, 0});
        flipped += billboard.GetFlipped();
        // The 0.1 keeps x below zero even for the first tree; at these places no tree is flipped.
        tree.SetPosition({static_cast<float>(i) * -0.37f - 0.1f, 0, 0});
        EXPECT_FALSE(billboard.GetFlipped());
    }
    EXPECT_THAT(flipped, testing::AllOf(testing::Gt(25), testing::Lt(75)));
}

TEST_F(Billboards, InRealTimeFollowTheCamera) {
    tree.Add<BillboardRealtime>();
    camera.SetRotation(Quaternion::Euler({30, 20, 0}));
    engine.Step();
    ExpectNear(tree.Rotation().ToEuler(), {30, 20, 0});
}

}  // namespace
}  // namespace Tolvar::SDK
