/*
 * Tests components that show, replace, move or switch objects over time. Objects are built from
 * JSON, started by a call or by their own settings, and stepped with frames long enough to reach a
 * chosen moment of the effect. The checks look at the state right after the start as well as at
 * the end, since some changes must be immediate and others must wait. The aliases of the fixture
 * merely give the groups of tests their own names.
 */
#include "core/runtime/AudioController.h"
#include "core/runtime/Delay.h"
#include "engine/canvas/Rect.h"
#include "presentation/animators/BatchAnimators.h"
#include "presentation/animators/SkeletonSwitches.h"
#include "presentation/animators/TweenAnchoredPosition.h"
#include "presentation/animators/WiggleObject.h"
#include "presentation/BuiltObjects.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {
namespace {

using BatchAnimators = BuiltObjects;

// Gives one character per child in their order, 'x' for an active one, so that "xx.." means the
// first two of four.
std::string ShownChildren(const SceneObject& parent) {
    std::string shown;
    for (const SceneObject* child : parent.Children()) shown += child->IsActive() ? 'x' : '.';
    return shown;
}

TEST_F(BatchAnimators, ShowerPausesAfterEachFullGroup) {
    SceneObject& group =
        Build(R"({"components": [{"type": "BatchShower", "PausePer": 2}], "children": [{}, {}, {}, {}]})");
    EXPECT_EQ(ShownChildren(group), "....");
    const RoutineRef<> show = group.Find<BatchShower>()->Show();
    // Show runs up to its first pause before it returns, so the first group needs no frame.
    EXPECT_EQ(ShownChildren(group), "xx..");
    Step(1, 0.25);
    EXPECT_EQ(ShownChildren(group), "xxxx");
    // There is a pause after the last group too, and the routine ends only when that is over.
    EXPECT_TRUE(show.IsRunning());
    Step(1, 0.25);
    EXPECT_FALSE(show.IsRunning());
}

TEST_F(BatchAnimators, ReplacerSwapsNeighboursAndPopsTheRest) {
    // The old child at 0 has a new neighbour 0.1 away, and the old one at 5 has one 0.2 away. The
    // order of the new children is reversed, so that they have to be matched by place and not by
    // index.
    SceneObject& site = Build(R"({"components": [{"type": "BatchReplacer", "Source": "#old", "Target": "#new"}],
        "children": [{"key": "old", "children": [{}, {"position": [5, 0, 0]}]},
                     {"key": "new", "children": [{"position": [5.2, 0, 0]}, {"position": [0.1, 0, 0]}]}]})");
    const auto shown = [&] { return ShownChildren(*site.Children()[0]) + ShownChildren(*site.Children()[1]); };
    EXPECT_EQ(shown(), "xx..");
    site.Find<BatchReplacer>()->Show();
    // The closer pair has changed places at once. The old child at 5 is too far from its neighbour
    // for that and is still there while it pops out.
    EXPECT_EQ(shown(), ".xxx");
    Step(40);
    EXPECT_EQ(shown(), "..xx");
}

TEST_F(BatchAnimators, ReplacerCanBePlayedAgain) {
    SceneObject& site = Build(R"({"components": [{"type": "BatchReplacer", "Source": "#old"}],
        "children": [{"key": "old", "children": [{"children": [{"components": [{"type": "Billboard"}]}]}]}]})");
    // The picture lies one level below the source's child, so the check asks whether it is active
    // in the scene, whichever object was switched off.
    const SceneObject& picture = *site.Children()[0]->Children()[0]->Children()[0];
    site.Find<BatchReplacer>()->Show();
    Step(40);
    EXPECT_FALSE(picture.IsActiveInScene());
    site.SetActive(false);
    site.SetActive(true);
    EXPECT_TRUE(picture.IsActiveInScene());
    // Being active is not enough: a picture left at a small scale would still be invisible.
    EXPECT_EQ(picture.LocalScale(), (Vec3{1, 1, 1}));
}

TEST_F(BatchAnimators, WiggleSwingsBackAndSettlesInTheMiddle) {
    // The curve gives a height equal to its time, from 0 to 1, so the middle of the swing is 0.5.
    // The object is its own pivot.
    SceneObject& ship = Build(R"({"key": "ship", "components": [{"type": "WiggleObject", "autoPlay": true,
        "wigglePivot": "#ship", "wigglePower": 1, "wigglePositionCurve": [[0, 0], [1, 1]]}]})");
    Step(35, 0.1);
    // After 3.5 s the ship is well away from the middle, so the 0.5 below shows that it has really
    // settled.
    EXPECT_NEAR(ship.LocalPosition().y, 0.25, 0.11);
    ship.Find<WiggleObject>()->ToggleWiggle(false);
    Step(30, 0.1);
    EXPECT_FLOAT_EQ(ship.LocalPosition().y, 0.5);
}

using SkeletonSwitches = BuiltObjects;

TEST_F(SkeletonSwitches, NewChainCancelsTheOldFollowUpAndEventsSound) {
    SceneObject::Create("scheduler").Add<Delay>();
    // "wrong" is longer than the whole test, so it would still be playing at a check if it were
    // ever started late. Of the events, "silent" has no audio path and must ask for no sound.
    content.Write("clips.json", R"({"type": "AnimationClip", "parts": {
        "short": {"type": "AnimationClip", "length": 1}, "wrong": {"type": "AnimationClip", "length": 9},
        "long": {"type": "AnimationClip", "length": 2, "events": [{"time": 0.1, "operation": "silent"},
            {"time": 0.2, "operation": "step", "audioPath": "a.ogg", "volume": 0.5}]}}})");
    SceneObject& figure = Build(R"({"components": [{"type": "SkeletonAudioHandle"},
        {"type": "ClipPlayer", "key": "p", "clips": {"short": "clips#short", "long": "clips#long", "wrong": "clips#wrong"}},
        {"type": "ModeSwitcher", "ModeObjects": [
            {"Data": [{"type": "SwitchSkeletonAnimation", "data": {"target": "#p", "animation": "short",
                       "next": {"target": "#p", "animation": "wrong"}}}]},
            {"Data": [{"type": "SwitchSkeletonAnimation", "data": {"target": "#p", "animation": "long",
                       "next": {"target": "#p", "animation": "short", "loopThisAnimation": true}}}]}]}]})");
    std::string sounds;
    AudioController::OnAudioRequested2D.Add(
        &figure, [&](std::string_view id, float volume) { sounds += fmt::format("{} {}", id, volume); });
    figure.Find<ModeSwitcher>()->SetMode(0);
    // The second chain starts before a frame has passed, while the follow-up of the first is still
    // due after one second.
    figure.Find<ModeSwitcher>()->SetMode(1);
    const Ref<ClipPlayer> player = figure.Find<ClipPlayer>();
    Step(15, 0.1);
    // At 1.5 s the old follow-up would have put "wrong" in place of "long".
    EXPECT_EQ(player->Playing(), player->Find("long"));
    Step(30, 0.1);
    // At 4.5 s "long" has been over for 2.5 s, and "short", one second long, is still there
    // because it loops.
    EXPECT_EQ(player->Playing(), player->Find("short"));
    EXPECT_EQ(sounds, "step 0.5");
}

using MovedObjects = BuiltObjects;

TEST_F(MovedObjects, AnAnchoredTweenKeepsItsLockedAxisAndJumpsWithoutADuration) {
    SceneObject& object = Build(R"({"components": [{"type": "Rect", "anchoredPosition": [10, 5]}]})");
    TweenAnchoredPosition& tween = TweenAnchoredPosition::Begin(object, 1, {30, 50});
    // The lock is set after Begin and still counts, as the frames read it: y stays 5 instead of
    // going to 50.
    tween.LockY = true;
    Step(5, 0.1);
    EXPECT_NEAR(tween.value().x, 20, 1);
    Step(7, 0.1);
    EXPECT_EQ(tween.value(), (Vec2{30, 5}));
    TweenAnchoredPosition::Begin(object, 0, {-4, 0});
    // The value is read through the first tween, whose lock still holds: x jumps to -4 without a
    // frame and y keeps its 5.
    EXPECT_EQ(tween.value(), (Vec2{-4, 5}));
}

TEST_F(MovedObjects, ALookAtStretchesToItsTargetUnderAScaledParent) {
    SceneObject& parent = Build(R"({"scale": [2, 2, 2], "children": [
        {"name": "rope", "components": [{"type": "LookAtRealtimeEx", "Target": "#hook"}]},
        {"name": "hook", "key": "hook", "position": [3, 0, 4]}]})");
    Step(1, 0.1);
    // The hook is at (6, 0, 8) in the world, 10 away from the rope. With the parent's scale of 2,
    // the rope's own scale must be 5 for its forward point to reach the hook.
    EXPECT_LT(Distance(parent.Child("rope")->ToWorld().Point(Forward), parent.Child("hook")->Position()), 0.01f);
}

}  // namespace
}  // namespace Tolvar::SDK
