/*
 * Puts small components on or beside the game camera and checks how they work with it. The add-ons
 * are written as JSON and spawned, while CameraTest supplies the scene, the camera as Eye and the
 * stepping of frames. Several cases move or zoom the camera instantly and then step, so that a
 * check isn't mixed up with a camera move still under way.
 */
#include "engine/animation/SequencePlayer.h"
#include "engine/canvas/Label.h"
#include "world/camera/GameCameraOverlay.h"
#include "world/camera/Paralax.h"
#include "world/camera/TestCamera.h"

namespace Tolvar::SDK {
namespace {

class CameraAddOnsTest : public CameraTest {
protected:
    SceneObject& Spawn(const std::string& object) {
        content.Write("add-on.json", R"({"object": )" + object + "}");
        return Assets::Get<Template>("add-on")->Spawn();
    }
};

TEST_F(CameraAddOnsTest, ALayerWaitsForTheCameraAndMovesAgainstIt) {
    SceneObject& layer = Spawn(R"({"position": [1, 0, 2], "components": [
        {"type": "Paralax", "ParalaxLevel": [0.5, 0], "Speed": [1, 1], "Size": [4, 0]}]})");
    // The layer is spawned before the camera's scene is loaded, so it has to outlive that load.
    layer.SurviveSceneLoads();
    Load();
    const Vec3 right = Eye().GetObject().RightAxis();
    Eye().ShowInstant(Vec3{1, 0, 2} + right * 6);
    Step(3 * 64);
    // At speed 1 the layer drifts by the time in seconds, less one Size of 4 where it wraps. The
    // camera goes 6 to the right, and a level of 0.5 takes the layer 3 the other way, hence drift
    // - 3 below.
    const auto drift = static_cast<float>(Time::Now() - 4);
    EXPECT_NEAR(Distance(layer.Position(), Vec3{1, 0, 2} + right * (drift - 3)), 0, 1e-3f);

    layer.Find<Paralax>()->SetEnabled(false);
    const Vec3 last = layer.Position();
    Step();
    EXPECT_EQ(layer.Position(), last);
}

TEST_F(CameraAddOnsTest, ALayerHidesBelowItsBorder) {
    Load();
    const SceneObject& layer = Spawn(R"({"children": [{"name": "cloud"}], "components": [{"type": "Paralax",
        "ParalaxLevel": [0, 0], "ParalaxOffset": [0, 20], "YBorder": [10, 30], "DisableChildObjects": true}]})");
    // Begins with the hidden case, so the second one proves that the child is switched on again
    // and wasn't merely left on.
    for (const auto& [zoom, isShown] : {std::pair{0.6f, false}, std::pair{0.4f, true}}) {
        Eye().Zoom(zoom, true);
        Step();
        EXPECT_EQ(layer.Child("cloud")->IsActive(), isShown) << zoom;
    }
}

TEST_F(CameraAddOnsTest, AnOverlaySharesTheViewOfTheGameCamera) {
    Load();
    const Ref<Camera> overlay =
        Spawn(R"({"components": [{"type": "Camera"}, {"type": "GameCameraOverlay"}]})").Find<Camera>();
    // Moves the game camera after the overlay was spawned. Equal screen points then mean that the
    // view is kept up to date and not copied once.
    Eye().ShowInstant({7, 0, 7});
    Step();
    EXPECT_TRUE(overlay->IsOverlay());
    EXPECT_GT(overlay->Order(), GameCamera::Camera()->Order());
    EXPECT_NEAR(Distance(overlay->WorldToScreen({3, 1, 5}), GameCamera::Camera()->WorldToScreen({3, 1, 5})), 0, 0.01f);
}

TEST_F(CameraAddOnsTest, ATrackBlendsTheGameCameraByTheWeightOfItsClip) {
    Load();
    content.Write("flight.json", R"({"type": "Sequence", "tracks": [{"type": "SequenceCameraTrack",
        "blocks": [{"start": 1, "length": 1, "fadeIn": 0.03125, "TargetCamera": "far"}]}]})");
    const SceneObject& scene = Spawn(R"({
        "components": [{"type": "SequencePlayer", "sequence": "flight", "bindings": {"far": "#far"}}],
        "children": [{"position": [9, 0, 2], "components": [{"type": "Camera", "key": "far", "enabled": false, "size": 20}]}]})");
    scene.Find<SequencePlayer>()->Play();
    // Counts frames until x leaves its start of 1; the limit of 200 ends the loop if the track
    // does nothing. The clip starts after 1 s, or 64 frames, so about 65 are expected. Its fade of
    // 0.03125 s lasts 2 frames, which puts the first one at half weight: (1 + 9) / 2 = 5.
    const auto stepUntilItMoves = [&] {
        int frames = 0;
        for (; frames < 200 && Eye().GetPosition().x < 1.001f; ++frames) Step();
        return frames;
    };
    EXPECT_NEAR(stepUntilItMoves(), 65, 1);
    EXPECT_NEAR(Eye().GetPosition().x, 5, 0.01f);
    // Goes past the end of the clip, after which the camera still has the place and size of its
    // target.
    Step(2 * 64);
    EXPECT_NEAR(Eye().GetPosition().x, 9, 0.01f);
    EXPECT_NEAR(GameCamera::Camera()->Size(), 20, 0.01f) << "beyond what the player can reach";
}

TEST_F(CameraAddOnsTest, AmbientParticlesAndTheDebugLabelFollowTheCamera) {
    Load();
    const SceneObject& mist = Spawn(R"({"components": [{"type": "CameraSpaceParticles"},
        {"type": "GameCameraLogger", "label": "#report"}], "children": [{"components": [{"type": "Label", "key": "report"}]}]})");
    Step();
    // A copy from before the move, so that a label filled once and then left alone is noticed.
    const std::string before = mist.FindBelow<Label>()->Text();
    Eye().ShowInstant({7, 0, 9});
    Step(70);
    EXPECT_NEAR(Distance(mist.Position(), Vec3{7, 0, 9}), 0, 0.01f);
    EXPECT_THAT(before, testing::HasSubstr("3 Pos: ("));
    EXPECT_NE(mist.FindBelow<Label>()->Text(), before);
}

TEST_F(CameraAddOnsTest, AFakeOrthoCameraRestoresSortingAlongTheViewAndRemovesItself) {
    Load();
    Camera& camera = *Eye().Find<Camera>();
    const Vec3 alongTheView = camera.SortAxis();
    // Turned away from the view first, so the axis found after the Step must have been restored by
    // the component.
    camera.SetSortAxis({1, 0, 0});
    Eye().GetObject().Add<FakeOrthoCamera>();
    Step();
    EXPECT_EQ(camera.SortAxis(), alongTheView);
    EXPECT_FALSE(Eye().Find<FakeOrthoCamera>());
}

}  // namespace
}  // namespace Tolvar::SDK
