/*
 * Runs a branch's stages in order, with stageIndex marking the current one. A completing stage
 * leads to TryContinue, which ends it and begins the next incomplete one, while StateChange jumps
 * to a given stage. Callbacks can end, restart or redirect the branch at almost any step, so the
 * methods compare Phase before and after them. Begin saves the stage list and End restores it.
 */
#include "progression/stages/TutorialPrefab.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/objects/ReusedList.h"
#include "progression/stages/FlowStages.h"

namespace Tolvar::SDK {

void TutorialPrefab::Describe(TypeBuilder<TutorialPrefab>& type) {
    type.Base<TutorialBranch>().Constant("Name", "Branch/Linear");
}

TutorialStage& TutorialPrefab::AddPause() { return AddStage<TutorialActionPause>(); }

TutorialStage& TutorialPrefab::AddExecute(Action<> action) {
    auto& stage = AddStage<TutorialActionExecute>();
    stage.Action = std::move(action);
    return stage;
}

std::string TutorialPrefab::instanceName() {
    const std::optional<std::string> prefix = Root() != nullptr ? Root()->InstancePrefix() : std::nullopt;
    return prefix ? *prefix + "_" + Autoname() : name();
}

// A branch that builds its stages when it begins is assumed to cost two conditions.
int TutorialPrefab::GetCost() const {
    constexpr int GeneratedCost = 2;
    // During a run Stages may already hold generated stages, so the saved list shows whether the
    // branch started out empty.
    const bool isGenerated = IsPlaying() ? !hasSourceStages || sourceStages.empty() : Stages.empty();
    return isGenerated ? GeneratedCost : TutorialBranch::GetCost();
}

void TutorialPrefab::Begin() {
    RestoreStages();  // A parallel owner doesn't end a branch that has completed.
    PrepareRun();
    // Saved before the start event and OnBegin, so that stages they add count as additions and are
    // destroyed afterwards.
    sourceStages = Stages;
    hasSourceStages = true;
    stageIndex = -1;
    paused = false;

    const uint32_t began = Phase();
    OnStartEvent.Raise(*this);
    if (Phase() == began) OnBegin();
    // A jump from OnBegin has already set stageIndex and begun its stage, so beginning the first
    // one here would run two at once.
    if (Phase() != began || IsComplete() || stageIndex != -1) return;

    stageIndex = 0;
    if (Stages.empty()) {
        paused = !ContinueOnEmpty();
        if (!paused) TryContinue();
    } else if (Stages.front()) {
        Stages.front()->StageBegin();
    } else {
        TryContinue();
    }
}

void TutorialPrefab::End() {
    const Ref<TutorialStage> stage = currentStage();
    if (stage && stage->IsPlaying()) stage->StageEnd();
    LiftRestrictions();
    // Guarded separately, so an exception in OnEnd doesn't keep the listeners or the restoring of
    // the list from running.
    Guard(this, [this] { OnEnd(); });
    Guard(this, [this] { OnStopEvent.Raise(*this); });
    if (IsPlaying()) return;  // A listener has begun the next run.
    stageIndex = -1;
    RestoreStages();
}

void TutorialPrefab::TryContinue() {
    if (!IsPlaying()) return;
    bool isResuming = std::exchange(paused, false);
    // A paused branch already points at the place to resume. Advancing would skip a stage added
    // there in the meantime.
    if (!isResuming && currentStage()) {
        if (!EndCurrentStage()) return;
        ++stageIndex;
    }
    for (;; ++stageIndex) {
        // The resuming flag counts for the first pass only. A branch paused at index 3 of 3 begins
        // a fourth stage if one was added, and otherwise completes without asking the hook again.
        if (!std::exchange(isResuming, false) && stageIndex == std::ssize(Stages) && !PassEndOfList()) return;
        if (stageIndex < 0 || stageIndex >= std::ssize(Stages)) break;
        const Ref<TutorialStage> stage = Stages[stageIndex];
        // A stage that completes at once re-enters TryContinue from StageBegin, so this call must
        // not touch the index afterwards.
        if (stage && !stage->IsComplete()) return stage->StageBegin();
    }
    stageIndex = -1;
    Complete();
}

void TutorialPrefab::StateChange(const Ref<TutorialStage>& stage) {
    if (!EndCurrentStage()) return;
    paused = false;
    // A jump to a stage that isn't in the list completes the branch.
    stageIndex = IndexIn(Stages, stage);
    ResetStages(Stages, stageIndex);
    if (stageIndex >= 0) {
        stage->StageBegin();
    } else {
        Complete();
    }
}

bool TutorialPrefab::EndCurrentStage() {
    const Ref<TutorialStage> stage = currentStage();
    if (!stage || !stage->IsPlaying()) return true;
    const uint32_t before = Phase();
    TutorialStage& ended = *stage;  // It may destroy itself in End; its memory stays until the frame is over.
    ended.StageEnd();
    if (Phase() == before) OnStageChanged(ended);
    const Ref<TutorialStage> now = currentStage();
    // A jump made in a callback leaves the branch's phase unchanged but sets a stage playing, so
    // both are checked.
    return Phase() == before && !(now && now->IsPlaying());
}

bool TutorialPrefab::PassEndOfList() {
    constexpr int MaxRepeats = 1000;
    const uint32_t before = Phase();
    StateRes answer = StateRes::Repeat;
    for (int asked = 0; answer == StateRes::Repeat && asked < MaxRepeats; ++asked) answer = OnStageChangedLast();
    if (answer == StateRes::Repeat) Log::Error("The branch {} repeats without waiting", name());
    // The hook may have ended or restarted the branch, and paused would then belong to another
    // run.
    if (Phase() != before) return false;
    // An answer that is still Repeat after 1000 calls also pauses the branch, which keeps the loop
    // finite.
    paused = answer != StateRes::Continue;
    return !paused;
}

void TutorialPrefab::RestoreStages() {
    if (!std::exchange(hasSourceStages, false)) return;
    const ReusedList used(Stages);
    Stages = sourceStages;
    for (size_t i = used.size(); i-- > 0;) {
        // If the saved list is A, B and the run added C, only C is destroyed.
        if (used[i] && std::ranges::count(Stages, used[i]) == 0) used[i]->Destroy();
    }
}

}  // namespace Tolvar::SDK
