/*
 * Tests the components that drive animators, clip players and particles. A fixture writes two
 * shared assets; a test then builds an object from JSON, finds its components, calls them and
 * steps the engine, and reads back a height, a state or the sounds asked for. A step is 1/64 s by
 * default, so 64 frames make one second and frame counts can be read as clip times. Where a check
 * follows a call with no step between them, the effect has to be immediate.
 */
#include "core/runtime/AudioController.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/animation/StateAnimator.h"
#include "engine/particles/Particles.h"
#include "presentation/animators/AnimationInAnimation.h"
#include "presentation/animators/AnimatorParticleController.h"
#include "presentation/animators/BatchAnimators.h"
#include "presentation/animators/RandomAnimator.h"
#include "presentation/animators/SimpleAnimator.h"
#include "presentation/BuiltObjects.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

// Writes its assets before a test builds objects that name them. The clip makes y equal to its
// time, from 0 to 1 within a second, so a height tells how far it has played. The machine starts
// in "rise" and goes to "turn" when "switch" is triggered; "turn" has no clip to move the object.
class AnimatedObjects : public BuiltObjects {
protected:
    AnimatedObjects() {
        content.Write("rise.json", R"({"type": "AnimationClip", "loops": true,
            "tracks": [{"field": "position.y", "curve": [[0, 0], [1, 1]]}]})");
        // The float starts at -1, so that a value of 0 or more proves it was set.
        content.Write("sleeper.json", R"({"type": "StateMachine",
            "parameters": [{"name": "random", "kind": "Float", "value": -1}, {"name": "switch", "kind": "Trigger"},
                           {"name": "busy"}],
            "layers": [{"states": [{"name": "rise", "clip": "rise"}, {"name": "turn", "length": 100}],
                        "transitions": [{"to": "turn", "conditions": [{"parameter": "switch"}]}]}]})");
    }
};

TEST_F(AnimatedObjects, VaryByThemselves) {
    SceneObject& bubble = Build(R"({"components": [{"type": "RandomAnimator"}]})");
    // The JSON asks for no StateAnimator; RandomAnimator brings one along.
    StateAnimator& animator = *bubble.Find<StateAnimator>();
    animator.SetMachine(Assets::Get<StateMachine>("sleeper"));
    RandomAnimator& random = *bubble.Find<RandomAnimator>();
    random.SetTriggerInterval(0.5f);
    // The 0.5 comes back as 2, which is why the first two seconds below must pass without a
    // trigger.
    EXPECT_EQ(random.TriggerInterval(), 2);

    // The machine arrived after the object was built, so the object is switched off and on to
    // start with the machine in place.
    bubble.SetActive(false);
    bubble.SetActive(true);
    const float first = animator.GetFloat("random");
    EXPECT_GE(first, 0);
    Step(64 * 2);
    EXPECT_EQ(animator.Current().name, "rise");
    // This ends just after four seconds in all, by which time the trigger must have come and moved
    // the machine on.
    Step(64 * 2 + 2);
    EXPECT_EQ(animator.Current().name, "turn");
    EXPECT_NE(animator.GetFloat("random"), first);
}

TEST_F(AnimatedObjects, DontMoveInStep) {
    SceneObject& field = Build(R"({"components": [{"type": "AnimationsRandomize", "SpeedRange": [2, 3]}], "children": [
        {"components": [{"type": "StateAnimator", "machine": "sleeper"}]},
        {"components": [{"type": "ClipPlayer", "clips": {"rise": "rise"}, "clip": "rise"}]}]})");
    Step();
    for (const SceneObject* child : field.Children()) {
        const float start = child->LocalPosition().y;
        EXPECT_GT(start, 0);
        EXPECT_LT(start, 1);
    }
    EXPECT_GE(field.Children()[0]->Find<StateAnimator>()->Speed(), 2);
    EXPECT_GE(field.Children()[1]->Find<ClipPlayer>()->Speed(), 2);
}

TEST_F(AnimatedObjects, ComeBackInTheirDefaultStates) {
    SceneObject& gate = Build(R"({"components": [{"type": "StateAnimator", "machine": "sleeper"},
        {"type": "AnimatorResetter", "resetToDefaultState": true, "defaultStates": ["rise"]}]})");
    StateAnimator& animator = *gate.Find<StateAnimator>();
    Step(20);
    EXPECT_GT(gate.LocalPosition().y, 0.2f);
    animator.Play("turn");
    gate.SetActive(false);
    gate.SetActive(true);
    // Switching on has already put the start of "rise" on the object. "turn" could not have done
    // it, as it has no clip.
    EXPECT_EQ(gate.LocalPosition().y, 0);
    EXPECT_EQ(animator.Current().name, "rise");
}

TEST_F(AnimatedObjects, PassCommandsOn) {
    SceneObject& ship = Build(R"({"components": [{"type": "AnimationInAnimation", "animators": ["#sail", "#flag"]},
                                                 {"type": "AnimatorParticleController"}],
        "children": [{"key": "sail", "components": [{"type": "StateAnimator", "machine": "sleeper"}]},
                     {"key": "flag", "components": [{"type": "StateAnimator", "machine": "sleeper"}]},
                     {"name": "smoke", "components": [{"type": "Particles", "playOnEnable": false, "loop": true}]}]})");
    ship.Find<AnimationInAnimation>()->SetBool("busy", true);
    ship.Find<AnimationInAnimation>()->SetTrigger("switch");
    ship.Find<AnimatorParticleController>()->Play();
    // A trigger is acted on when the machine next updates, so a frame has to pass before "turn" is
    // current.
    Step();
    for (size_t i = 0; i < 2; ++i) {
        StateAnimator& animator = *ship.Children()[i]->Find<StateAnimator>();
        EXPECT_TRUE(animator.GetBool("busy"));
        EXPECT_EQ(animator.Current().name, "turn");
    }
    ship.Find<AnimationInAnimation>()->SwitchAnimation("rise");
    EXPECT_EQ(ship.Children()[1]->Find<StateAnimator>()->Current().name, "rise");
    // The controller was given no particles in the JSON and found them in the child.
    EXPECT_TRUE(ship.Child("smoke")->Find<Particles>()->IsPlaying());
    ship.Find<AnimatorParticleController>()->Stop();
    EXPECT_FALSE(ship.Child("smoke")->Find<Particles>()->IsPlaying());
}

TEST_F(AnimatedObjects, ASimpleAnimatorPlaysItsFirstClipAndOthersByName) {
    content.Write("sink.json", R"({"type": "AnimationClip",
        "tracks": [{"field": "position.y", "curve": [[0, -1], [1, -2]]}]})");
    SceneObject& buoy = Build(R"({"components": [{"type": "SimpleAnimator", "Clips": ["rise", null, "sink"]}]})");
    SimpleAnimator& animator = *buoy.Find<SimpleAnimator>();
    // An unknown name is refused and leaves the first clip playing, as the height of 0.5 after
    // half a second shows.
    EXPECT_FALSE(animator.Play("unknown"));
    Step(32);
    EXPECT_NEAR(buoy.LocalPosition().y, 0.5, 0.05);

    EXPECT_TRUE(animator.Play("sink"));
    // Play poses the object at once: -1 is the start of "sink". The null between the two clips
    // does no harm.
    EXPECT_EQ(buoy.LocalPosition().y, -1);
    animator.SetEnabled(false);
    Step(32);
    EXPECT_EQ(buoy.LocalPosition().y, -1);

    buoy.SetActive(false);
    animator.SetEnabled(true);
    buoy.SetActive(true);
    // The animator starts over with its first clip: 16 frames of "rise" give 0.25, while "sink"
    // would give -1.25.
    Step(16);
    EXPECT_NEAR(buoy.LocalPosition().y, 0.25, 0.05);
}

TEST_F(AnimatedObjects, ASwitcherHoldsItsOffStateUntilItIsShown) {
    SceneObject& lamp = Build(R"({"components": [{"type": "StateAnimator", "key": "lamp", "machine": "sleeper"},
        {"type": "AnimSwitcher", "Targets": [null, "#lamp"], "OffAnim": "turn", "OnAnim": "rise"}]})");
    Step(2);
    // The machine by itself would stay in "rise", so "turn" must come from the switcher, which
    // also has to pass over the null target.
    EXPECT_EQ(lamp.Find<StateAnimator>()->Current().name, "turn");
    lamp.Find<AnimSwitcher>()->Show();
    Step(2);
    EXPECT_EQ(lamp.Find<StateAnimator>()->Current().name, "rise");
}

TEST_F(AnimatedObjects, AModePlaysClipsInTurnAndRepeatsOnlyTheLast) {
    content.Write("bow.json",
                  R"({"type": "AnimationClip", "length": 1, "events": [{"time": 0.5, "operation": "clap"}]})");
    SceneObject& actor = Build(R"({"components": [
        {"type": "ClipPlayer", "key": "player", "clips": {"rise": "rise", "bow": "bow"}},
        {"type": "SkeletonAudioHandle", "playbackHandle": {"type": "ClipPlayableHandle"}},
        {"type": "ModeSwitcher", "ModeObjects": [{}, {"Data": [{"type": "SelectSkeletonAnimation",
            "skeletonGraphic": "#player", "animationName": ["rise", "bow"], "loop": true}]}]}]})");
    std::string sounds;
    AudioController::OnAudioRequested2D.Add(&actor,
                                            [&](std::string_view id, float) { sounds += fmt::format("{} ", id); });
    actor.Find<ModeSwitcher>()->SetMode(1);
    Step(64);
    // The first second belongs to "rise". It gives way to "bow" afterwards although the clip
    // itself loops.
    EXPECT_EQ(sounds, "");
    Step(3 * 64);
    // "bow" claps at 1.5, 2.5 and 3.5 s. If the whole list were repeated, there would be claps at
    // 1.5 and 3.5 s alone.
    EXPECT_EQ(sounds, "clap clap clap ");
}

}  // namespace
}  // namespace Tolvar::SDK
