/*
 * Translates the events of a job queue into animator states. A job that begins leads through
 * `SelectAnimator` to `Refresh`, which is then repeated on each queue update to advance the growth
 * stage. A finished job leads to `ShowReady`, and a claim to `ShowClaim` and later `ShowRest`,
 * which works out the state afresh. Subclasses override `SelectAnimator` to change the animator,
 * possibly with a delay, which is why the next step is passed as a callback.
 */
#include "entities/production/EntityFarmView.h"

#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"

namespace Tolvar::SDK {

void EntityFarmView::Describe(TypeBuilder<EntityFarmView>& type) {
    type.Name("EntityFarmView")
        .Base<Component>()
        .Field("anim", &EntityFarmView::anim)
        .Field("growPhaseCount", &EntityFarmView::growPhaseCount)
        .Field("controlMode", &EntityFarmView::controlMode);
}

void EntityFarmView::Init(EntityBase& entity, const EntityData&) {
    targetJob = entity.GetData<ComponentJobQueueData>();
    targetJob->OnProduceBegin.Add<&EntityFarmView::ShowJob>(this);
    targetJob->OnProduceUpdate.Add<&EntityFarmView::Refresh>(this);
    targetJob->OnProduceFinish.Add<&EntityFarmView::ShowDrop>(this);
    targetJob->OnDropClaimed.Add<&EntityFarmView::ShowClaim>(this);
    // Events raised before this point were missed, so the present state is shown directly.
    if (targetJob->GotJob()) {
        ShowJob();
    } else {
        ShowRest();
    }
}

// `Refresh` and `ShowRest` take a null `targetJob` as the sign that there is nothing left to show.
void EntityFarmView::OnDestroy() { targetJob = nullptr; }

void EntityFarmView::SelectAnimator(const EntityProduction&, Action<> onSelect) { ShowAnew(onSelect); }

void EntityFarmView::ShowAnew(const Action<>& onSelect) {
    // No stage is negative, so the next `Refresh` sets the animator even if the stage number is
    // the same. This must precede `onSelect`, which may be that `Refresh`.
    stageShown = -1;
    onSelect();
}

// Needs a current job, which holds both in `Init` and when the begin event is raised.
void EntityFarmView::ShowJob() { SelectAnimator(*targetJob->GetCurrentJob(), Bind<&EntityFarmView::Refresh>(this)); }

void EntityFarmView::Refresh() {
    const Ref<EntityJob> job = targetJob ? targetJob->GetCurrentJob() : nullptr;
    if (!job) return;
    // Look one second ahead, so that the last phase is visible before the job finishes.
    const int64_t grown = job->Length - (job->Timer() - 1);
    // With a length of 10 and 2 phases, 10 seconds left give 1 * 2 / 10 = stage 0, 6 left give
    // stage 1, and 1 left gives stage 2. The product is computed in 64 bits so that long jobs
    // can't overflow it. A job without length goes straight to the last phase, which avoids a
    // division by zero.
    const int stage =
        job->Length > 0 ? static_cast<int>(std::clamp<int64_t>(grown * growPhaseCount / job->Length, 0, growPhaseCount))
                        : growPhaseCount;
    // The stage is remembered even without an animator. `ShowAnew` clears it once one is ready, so
    // the stage is then set after all.
    if (std::exchange(stageShown, stage) == stage || !anim) return;
    anim->SetInt("stage", stage);
    anim->SetInt("drop", 0);
    SetVisualState("grow");
}

void EntityFarmView::ShowDrop() {
    // A job without a product may leave no drop. Of several drops, the first one decides the look.
    if (targetJob->GotDrop()) SelectAnimator(*targetJob->GetDrop().front(), Bind<&EntityFarmView::ShowReady>(this));
}

void EntityFarmView::ShowReady() {
    SetDropCount();
    SetVisualState("ready");
}

void EntityFarmView::ShowClaim() {
    SetDropCount();
    SetVisualState("get");
    // The follow-up is put off so that it doesn't replace "get" within this same call.
    Delay::Call(Bind<&EntityFarmView::ShowRest>(this));
}

void EntityFarmView::ShowRest() {
    if (!targetJob) return;
    // `Refresh` is called directly below and would skip a stage it has shown before, although the
    // animator has since been in another state.
    stageShown = -1;
    // The order sets the priority: a broken field looks dead even with a crop, and a ripe crop
    // hides the job behind it.
    if (targetJob->Entity()->CurrentEntityState() == EntityState::BROKEN) {
        SetVisualState("dead");
    } else if (targetJob->GotDrop()) {
        ShowDrop();
    } else if (targetJob->GotJob()) {
        Refresh();
    } else {
        SetVisualState("empty");
    }
}

void EntityFarmView::SetDropCount() {
    if (anim)
        anim->SetInt("drop",
                     targetJob && targetJob->GotDrop() ? static_cast<int>(targetJob->GetDrop().front()->Count) : 0);
}

void EntityFarmView::SetVisualState(const char* state) {
    if (!anim || !anim->Machine()) return;
    // Only the pointer is kept, so `state` must outlive the view, as string literals do.
    const char* const before = std::exchange(stateShown, state);
    switch (controlMode) {
        case ControlModeType::name:
            anim->Play(state);
            break;
        case ControlModeType::boolean:
            // The old state is cleared before the new one is set. In the other order, showing the
            // same state twice would leave it switched off.
            anim->SetBool(before, false);
            anim->SetBool(state, true);
            break;
        case ControlModeType::trigger:
            // Withdraws the previous trigger in case the animator hasn't used it yet.
            anim->ResetTrigger(before);
            anim->SetTrigger(state);
            break;
    }
}

// EntityFarmViewAnim --------------------------------------------------------------------------------------------------

void EntityFarmViewAnim::Describe(TypeBuilder<EntityFarmViewAnim>& type) {
    type.Name("EntityFarmViewAnim").Base<EntityFarmView>().Field("animators", &EntityFarmViewAnim::animators);
}

void EntityFarmViewAnim::JobAnimator::Describe(TypeBuilder<JobAnimator>& type) {
    type.Field("item", &JobAnimator::item)
        .Field("controller", &JobAnimator::controller)
        .Field("scale", &JobAnimator::scale)
        .Field("position", &JobAnimator::position);
}

void EntityFarmViewAnim::SelectAnimator(const EntityProduction& production, Action<> onSelect) {
    const Ref<ItemData>& item = production.AsItem();
    const auto found = std::ranges::find(animators, item, &JobAnimator::item);
    if (found != animators.end()) {
        // The machine is replaced before `onSelect` runs, because the parameters and the state set
        // there are meant for the new machine.
        anim->SetMachine(found->controller);
        anim->GetObject().SetLocalScale({found->scale, found->scale, 1});
        anim->GetObject().SetLocalPosition(found->position);
    } else {
        // Without a match the previous machine stays and the state is still shown.
        Log::Error("No controller found for item {}", item ? item->Name() : "null");
    }
    EntityFarmView::SelectAnimator(production, std::move(onSelect));
}

}  // namespace Tolvar::SDK
