/*
 * Covers components that steer a particle system from outside: a manager with its spawners, an
 * animator, a scaler for the canvas and a listener for the end. Scenes come from JSON, and steps
 * of chosen length move the particles to the moment in question.
 */
#include "engine/animation/TestClips.h"
#include "presentation/BuiltObjects.h"
#include "presentation/effects/GlobalParticles.h"
#include "presentation/effects/ParticleControls.h"

namespace Tolvar::SDK {
namespace {

using ParticleControls = BuiltObjects;

TEST_F(ParticleControls, ManagerKeepsOneCopyAndPlaysItAtEnabledSpawners) {
    // With playOnEnable off the copy does not start by itself, so its playing below is the
    // manager's doing.
    content.Write("puff.json", R"({"object": {"components": [{"type": "Particles", "playOnEnable": false}]}})");
    SceneObject& manager = Build(R"({"components": [{"type": "GlobalParticleManager"}]})");
    Build(R"({"position": [1, 0, 0], "components": [{"type": "GlobalParticleSpawner", "System": "puff"}]})")
        .SetActive(false);
    Build(R"({"position": [7, 0, 0], "components": [{"type": "GlobalParticleSpawner", "System": "puff"}]})");
    // The spawners were built after the manager, so it is enabled once more with both in place.
    // The inactive one at 1 must not be chosen, and there is still a single copy afterwards.
    manager.SetActive(false);
    manager.SetActive(true);
    Step();
    ASSERT_EQ(manager.Children().size(), 1u);
    EXPECT_EQ(manager.Children()[0]->Position().x, 7);
    EXPECT_TRUE(manager.FindBelow<Particles>()->IsPlaying());
}

TEST_F(ParticleControls, ZeroSettingsDoNotDivideAndReplayBurstsAtOnce) {
    // Both zeros would be divisors: the duration of the easing and the height of the reference
    // size.
    SceneObject& sparks = Build(R"({"key": "s", "components": [{"type": "Rect"},
        {"type": "Particles", "emitterSize": [1, 1, 1], "burst": 3},
        {"type": "ParticleAnimator", "Target": "#s", "easingDuration": 0},
        {"type": "ParticlesUIScaler", "ownerRectangle": "#s", "system": "#s", "referenceSize": [100, 0]}]})");
    const Ref<Particles> system = sparks.Find<Particles>();
    sparks.Find<ParticleAnimator>()->ParticlesSetSpeedSmooth(2);
    sparks.Find<Rect>()->SetSize({200, 100});
    Step(20);
    EXPECT_EQ(system->Speed(), 2);
    // The width gives 200 / 100 = 2. The height has no reference to be compared with and keeps its
    // 1.
    EXPECT_EQ(system->EmitterSize(), (Vec3{2, 1, 1}));
    // More than the burst has to be alive, or the exact 3 after Replay would not show that the
    // older particles were cleared. No step follows, so the burst comes at once.
    EXPECT_GT(system->LiveCount(), 3);
    system->Replay();
    EXPECT_EQ(system->LiveCount(), 3);
}

TEST_F(ParticleControls, AListenerRaisesItsEventOnceTheLastParticleIsGone) {
    // The type has to be known before a file can name it.
    Type::Register<Puppet>();
    SceneObject& sparks = Build(R"({"components": [
        {"type": "Particles", "loop": false, "burst": 3, "duration": 1, "life": [3, 3]}, {"type": "Puppet", "key": "diary"},
        {"type": "ParticleSystemCallbackListener",
         "OnStop": [{"target": "#diary", "operation": "Note", "argument": "over"}]}]})");
    // After 2 seconds the emission of 1 second is over, but the particles live for 3, so the event
    // has to wait. The last could be gone at 4 seconds, and the next steps lead to 7.
    Step(20, 0.1);
    EXPECT_EQ(sparks.Find<Puppet>()->notes, "");
    Step(50, 0.1);
    // One "over" shows that the event was raised a single time, though many steps followed the
    // end.
    EXPECT_EQ(sparks.Find<Puppet>()->notes, "over ");
}

}  // namespace
}  // namespace Tolvar::SDK
