#include "presentation/animators/BatchAnimators.h"

#include <algorithm>
#include "core/runtime/AudioController.h"
#include "presentation/behaviours/Billboard.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {

namespace {

// A billboard is scaled instead of its holder, and only in its own plane.
Ref<TweenScaleMulti> PopThrough(SceneObject& target, float seconds, std::initializer_list<Vec2> factors) {
    const Ref<Billboard> billboard = target.FindBelow<Billboard>();
    SceneObject& object = billboard ? billboard->GetObject() : target;
    const Vec3 scale = billboard ? object.LocalScale() : Vec3{1, 1, 1};
    std::vector<Vec3> stages;
    for (const Vec2 factor : factors) stages.push_back({factor.x, factor.y, billboard ? 1 : factor.x});
    return TweenScaleMulti::Begin(object, seconds, {std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}, stages);
}

void PopIn(SceneObject& target) {
    target.SetActive(true);
    PopThrough(target, 0.3f, {{0.2f, 0.2f}, {1.1f, 0.8f}, {0.95f, 1.1f}, {1, 1}});
    AudioController::Play("pop", target.Position());
}

void PopOut(SceneObject& target) {
    const Ref<TweenScaleMulti> tween = PopThrough(target, 0.5f, {{1, 1}, {0.9f, 1.1f}, {0.7f, 1.2f}, {0, 0}});
    tween->OnFinished.Add(tween.Get(), [popped = tween.Get()] {
        popped->OnFinished.Clear();  // a later pop reuses the tween
        popped->GetObject().SetActive(false);
    });
}

std::vector<Ref<SceneObject>> ChildrenOf(const Ref<SceneObject>& parent) {
    if (!parent) return {};
    return {parent->Children().begin(), parent->Children().end()};
}

}  // namespace

void BatchAnimatorBase::Describe(TypeBuilder<BatchAnimatorBase>& type) {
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

Routine<> BatchShower::PopAll() {
    int count = 0;
    for (const Ref<SceneObject>& target : GetTargets()) {
        if (!target) continue;
        PopIn(*target);
        if (++count < PausePer) continue;
        count = 0;
        co_await Seconds(Time);
    }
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
            child->SetLocalScale({1, 1, 1});
        }
    }
}

std::vector<BatchReplacer::Step> BatchReplacer::MatchChildren() const {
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
            unmatched.erase(match);
        }
    }
    for (const Ref<SceneObject>& added : unmatched) steps.push_back({StepKind::Enable, added});
    return steps;
}

Routine<> BatchReplacer::PlaySteps(std::vector<Step> steps) {
    int count = 0;
    for (const Step& step : steps) {
        if (!step.TargetA) continue;
        if (step.Kind == StepKind::Replace) {
            step.TargetA->SetActive(false);
            if (step.TargetB) step.TargetB->SetActive(true);
            continue;
        }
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
    PlayOnAll(OnAnim);
    return {};
}

void AnimSwitcher::PlayOnAll(const std::string& state) {
    for (const Ref<StateAnimator>& target : Targets) {
        if (target) target->Play(state);
    }
}

}  // namespace Tolvar::SDK
