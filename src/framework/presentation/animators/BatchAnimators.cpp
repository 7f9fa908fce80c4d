/*
 * Shows, hides or swaps groups of objects, spread over time where objects pop. A call of Show
 * starts a coroutine that handles the objects in batches and pauses between them, except in
 * AnimSwitcher, which plays its state at once. OnEnable sets up the state before the animation, so
 * it has to run before Show.
 */
#include "presentation/animators/BatchAnimators.h"

#include <algorithm>

#include "core/runtime/AudioController.h"
#include "presentation/tweeners/PopOnEnable.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {

namespace {

void PopIn(SceneObject& target) {
    target.SetActive(true);
    PopOnEnable::DoScaling(&target);
    AudioController::Play("pop", target.Position());
}

void PopOut(SceneObject& target) {
    // The object gets narrower and taller before it vanishes: the width goes from 1 to 0.9 and 0.7
    // while the height rises to 1.1 and 1.2, then both drop to 0.
    static constexpr Vec2 Sizes[] = {{1, 1}, {0.9f, 1.1f}, {0.7f, 1.2f}, {0, 0}};
    const Ref<TweenScaleMulti> tween = PopOnEnable::DoScaling(&target, 0.5f, Sizes);
    // The callback holds the target by reference and runs after this function has returned, so the
    // object has to exist until then.
    tween->OnFinished.Add(&target, [&target, popped = tween.Get()] {
        target.SetActive(false);
        popped->SetFactor(0);        // back to full size, for the next time that the target is shown
        popped->OnFinished.Clear();  // a later pop reuses the tween
    });
}

std::vector<Ref<SceneObject>> ChildrenOf(const Ref<SceneObject>& parent) {
    if (!parent) return {};
    // Being a copy, the list can be changed by MatchChildren without touching the hierarchy.
    return {parent->Children().begin(), parent->Children().end()};
}

}  // namespace

void BatchAnimatorBase::Describe(TypeBuilder<BatchAnimatorBase>& type) {
    // The operation called Show is bound to Play, which calls the virtual Show and drops the
    // routine handle that it returns.
    type.Base<Component>().Operation("Show", &BatchAnimatorBase::Play);
}

void BatchShower::Describe(TypeBuilder<BatchShower>& type) {
    type.Base<BatchAnimatorBase>()
        .Field("Targets", &BatchShower::Targets)
        .Field("Time", &BatchShower::Time)
        .Field("PausePer", &BatchShower::PausePer);
}

std::vector<Ref<SceneObject>> BatchShower::GetTargets() const {
    return Targets.empty() ? ChildrenOf(&GetObject()) : Targets;
}

void BatchShower::OnEnable() {
    for (const Ref<SceneObject>& target : GetTargets()) {
        if (target) target->SetActive(false);
    }
}

// With 12 targets and a PausePer of 5, it pauses after the 5th and the 10th, and the last two
// follow without a pause. A PausePer of 1 or less pauses after each target. Empty entries don't
// count.
Routine<> BatchShower::PopAll() {
    int count = 0;
    for (const Ref<SceneObject>& target : GetTargets()) {
        if (!target) continue;
        PopIn(*target);
        if (++count < PausePer) continue;
        count = 0;
        co_await Seconds(Time);
    }
    // Also raised if there was nothing to show. If the last batch was full, its pause comes first.
    OnFinish.Raise(*this);
}

void BatchReplacer::Step::Describe(TypeBuilder<Step>& type) {
    type.Field("Kind", &Step::Kind).Field("TargetA", &Step::TargetA).Field("TargetB", &Step::TargetB);
}

void BatchReplacer::Describe(TypeBuilder<BatchReplacer>& type) {
    type.Base<BatchAnimatorBase>()
        .Field("Source", &BatchReplacer::Source)
        .Field("Target", &BatchReplacer::Target)
        .Field("Time", &BatchReplacer::Time)
        .Field("PausePer", &BatchReplacer::PausePer)
        .Field("Steps", &BatchReplacer::Steps);
}

void BatchReplacer::OnEnable() {
    for (const Ref<SceneObject>& group : {Source, Target}) {
        if (group) group->SetActive(true);
        for (const Ref<SceneObject>& child : ChildrenOf(group)) {
            child->SetActive(group == Source);
            // Popping changes the scale, so it is reset before the next run.
            child->SetLocalScale({1, 1, 1});
        }
    }
}

std::vector<BatchReplacer::Step> BatchReplacer::MatchChildren() const {
    // Compared with the squared distance, which saves a square root: an offset of 0.1 gives 0.01
    // and matches, one of 0.2 gives 0.04 and doesn't.
    constexpr float SamePlaceSquared = 0.02f;
    std::vector<Step> steps;
    std::vector<Ref<SceneObject>> unmatched = ChildrenOf(Target);
    for (const Ref<SceneObject>& old : ChildrenOf(Source)) {
        const auto match = std::ranges::find_if(unmatched, [&](const Ref<SceneObject>& candidate) {
            const Vec3 offset = candidate->Position() - old->Position();
            return Dot(offset, offset) <= SamePlaceSquared;
        });
        if (match == unmatched.end()) {
            steps.push_back({StepKind::Disable, old});
        } else {
            steps.push_back({StepKind::Replace, old, *match});
            // Each new child can replace just one old one. The erasure comes after the step is
            // stored, as it invalidates the iterator.
            unmatched.erase(match);
        }
    }
    // Whatever is left has no counterpart. These steps come last, so the old children start to pop
    // out before the new ones pop in.
    for (const Ref<SceneObject>& added : unmatched) steps.push_back({StepKind::Enable, added});
    return steps;
}

// Takes the steps by value, so that the coroutine owns them across its pauses, even when they come
// from the temporary result of MatchChildren.
Routine<> BatchReplacer::PlaySteps(std::vector<Step> steps) {
    int count = 0;
    for (const Step& step : steps) {
        if (!step.TargetA) continue;
        if (step.Kind == StepKind::Replace) {
            step.TargetA->SetActive(false);
            if (step.TargetB) step.TargetB->SetActive(true);
            // Swaps don't count towards PausePer, so any number of them can pass without a pause.
            continue;
        }
        // The tween is started but not awaited, so the routine can end while the last objects are
        // still popping.
        step.Kind == StepKind::Enable ? PopIn(*step.TargetA) : PopOut(*step.TargetA);
        if (++count < PausePer) continue;
        count = 0;
        co_await Seconds(Time);
    }
}

void AnimSwitcher::Describe(TypeBuilder<AnimSwitcher>& type) {
    type.Base<BatchAnimatorBase>()
        .Field("Targets", &AnimSwitcher::Targets)
        .Field("OffAnim", &AnimSwitcher::OffAnim)
        .Field("OnAnim", &AnimSwitcher::OnAnim);
}

RoutineRef<> AnimSwitcher::Show() {
    // Only starts the state; the empty handle leaves the caller nothing to wait for.
    PlayOnAll(OnAnim);
    return {};
}

void AnimSwitcher::PlayOnAll(const std::string& state) {
    for (const Ref<StateAnimator>& target : Targets) {
        if (target) target->Play(state);
    }
}

}  // namespace Tolvar::SDK
