/*
 * Begins the stages in list order and completes the branch from their completion flags. As the
 * class reports no current stage, any child's completion reaches TryContinue, which judges the
 * whole list afresh. End then stops the unfinished stages.
 */
#include "progression/stages/TutorialParallel.h"

#include <algorithm>

#include "engine/objects/ReusedList.h"

namespace Tolvar::SDK {

void TutorialParallel::Describe(TypeBuilder<TutorialParallel>& type) {
    type.Base<TutorialBranch>().Constant("Name", "Branch/Parallel").Field("AnyIsFine", &TutorialParallel::AnyIsFine);
}

void TutorialParallel::Begin() {
    PrepareRun();
    const uint32_t began = Phase();
    OnStartEvent.Raise(*this);
    if (Stages.empty()) return Complete();
    for (const Ref<TutorialStage>& stage : ReusedList(Stages)) {
        // A stage may complete inside its own StageBegin. With AnyIsFine, if the first of three
        // does so, the branch is complete and the other two must not begin.
        if (Phase() != began || IsComplete()) return;
        if (stage) stage->StageBegin();
    }
}

void TutorialParallel::TryContinue() {
    if (!IsPlaying()) return;
    const auto isDone = [](const Ref<TutorialStage>& stage) { return stage && stage->IsComplete(); };
    const auto isPending = [](const Ref<TutorialStage>& stage) { return stage && !stage->IsComplete(); };
    if (AnyIsFine ? std::ranges::any_of(Stages, isDone) : std::ranges::none_of(Stages, isPending)) Complete();
}

void TutorialParallel::End() {
    for (const Ref<TutorialStage>& stage : ReusedList(Stages)) {
        if (!stage) continue;
        if (!stage->IsComplete()) {
            stage->StageEnd();
            continue;
        }
        // Complete doesn't clear subscriptions, and StageEnd isn't called for these stages, so it
        // is done here.
        stage->subscriptions.Clear();
        GameCamera::Disallow(stage);
        GameCamera::Unblock(stage);
    }
    LiftRestrictions();
    OnStopEvent.Raise(*this);
}

}  // namespace Tolvar::SDK
