/*
 * Switches, plays, speeds up or waits for the state animators of a stage's targets. The first
 * three stages do their work inside Begin and complete in the same call; a target without an
 * animator only costs a warning, so they complete even if nothing could be animated. The waiting
 * stage picks a single animator and leaves completion to a routine, which End stops.
 */
#include "tutorial/stages/AnimationStages.h"

#include <cmath>

#include "engine/animation/StateAnimator.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

Ref<StateAnimator> AnimatorOrWarning(const SceneObject& object) {
    const Ref<StateAnimator> animator = object.FindBelow<StateAnimator>();
    if (!animator) Log::Warning("Object {} does not have animator components!", object.Name());
    return animator;
}

// Takes at most one animator per target, so the result can be shorter than the list of targets, or
// empty.
std::vector<Ref<StateAnimator>> TargetAnimators(TutorialStage& stage) {
    std::vector<Ref<StateAnimator>> animators;
    for (const Ref<SceneObject>& object : TargetObjects(stage)) {
        if (const Ref<StateAnimator> animator = AnimatorOrWarning(*object)) animators.push_back(animator);
    }
    return animators;
}

}  // namespace

void TutorialActionBlockAnim::Describe(TypeBuilder<TutorialActionBlockAnim>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/AllowAnim")
        .Field("IsEnabled", &TutorialActionBlockAnim::IsEnabled);
}

std::string TutorialActionBlockAnim::Autoname() const { return IsEnabled ? "AllowAnim: True" : "AllowAnim: False"; }

void TutorialActionBlockAnim::Begin() {
    for (const Ref<StateAnimator>& animator : TargetAnimators(*this)) animator->SetEnabled(IsEnabled);
    Complete();
}

void TutorialActionPlayAnim::Describe(TypeBuilder<TutorialActionPlayAnim>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/PlayAnim")
        .Field("AnimationName", &TutorialActionPlayAnim::AnimationName)
        .Field("UsageMode", &TutorialActionPlayAnim::UsageMode)
        .Field("IsEnabled", &TutorialActionPlayAnim::IsEnabled)
        .Field("Value", &TutorialActionPlayAnim::Value);
}

std::string TutorialActionPlayAnim::Autoname() const { return "PlayAnim: " + AnimationName; }

void TutorialActionPlayAnim::Begin() {
    for (const Ref<SceneObject>& object : TargetObjects(*this)) {
        if (object) PlayOn(*object);
    }
    Complete();
}

void TutorialActionPlayAnim::PlayOn(SceneObject& object) const {
    const Ref<StateAnimator> animator = AnimatorOrWarning(object);
    if (!animator) return;
    switch (UsageMode) {
        case Mode::Animation:
            // An unknown state is reported and leaves the animator as it was. The parameter modes
            // below have no such check.
            if (animator->HasState(AnimationName, 0)) return animator->Play(AnimationName, 0);
            Log::Warning("Object {} does not have animaion with name {}", object.Name(), AnimationName);
            return;
        case Mode::Trigger:
            return animator->SetTrigger(AnimationName);
        case Mode::Bool:
            return animator->SetBool(AnimationName, IsEnabled);
        case Mode::Float:
            return animator->SetFloat(AnimationName, Value);
    }
}

void TutorialActionSetAnimSpeed::Describe(TypeBuilder<TutorialActionSetAnimSpeed>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/SetAnimSpeed")
        .Field("Speed", &TutorialActionSetAnimSpeed::Speed);
}

std::string TutorialActionSetAnimSpeed::Autoname() const { return fmt::format("SetAnimSpeed: {}", Speed); }

void TutorialActionSetAnimSpeed::Begin() {
    // The speed outlasts the stage, because no End puts the old one back. A later stage has to set
    // another speed if this one shouldn't stay.
    for (const Ref<StateAnimator>& animator : TargetAnimators(*this)) animator->SetSpeed(Speed);
    Complete();
}

void TutorialActionWaitForAnim::Describe(TypeBuilder<TutorialActionWaitForAnim>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Visual/WaitForAnim")
        .Field("Offset", &TutorialActionWaitForAnim::Offset);
}

void TutorialActionWaitForAnim::Begin() {
    Ref<StateAnimator> animator;
    // Entity views take precedence: the UI targets are searched only if no view has an animator.
    // Once one is found, the remaining passes of both loops change nothing.
    for (const Ref<SceneObject>& view : TargetViews(*this)) {
        if (!animator) animator = view->FindBelow<StateAnimator>(Search::All);
    }
    for (const Ref<SceneObject>& object : LiveUITargets(*this)) {
        if (!animator) animator = object->FindBelow<StateAnimator>();
    }
    // Without an animator there is no cycle to wait for, and no routine would ever complete the
    // stage.
    if (!animator) return Complete();
    Start(WaitForAnim(animator));
}

// Keeps the routine from calling Complete after the stage was ended by something else.
void TutorialActionWaitForAnim::End() { StopAll(); }

Routine<> TutorialActionWaitForAnim::WaitForAnim(Ref<StateAnimator> animator) {
    // The state is read a frame later, so that an animation requested just before this stage has
    // had time to start.
    co_await Frame();
    const StateAnimator::StateInfo state = animator ? animator->Current() : StateAnimator::StateInfo();
    // Only the fraction of the share counts, because its whole part stands for finished cycles.
    // With a length of 2 and a share of 3.25, 0.75 of a cycle is left, which gives 1.5 seconds
    // plus Offset. A share of exactly 1 leaves the fraction 0 and so waits a full length.
    co_await Seconds(state.length * (1 - std::fmod(state.share, 1.0f)) + Offset);
    Complete();
}

}  // namespace Tolvar::SDK
