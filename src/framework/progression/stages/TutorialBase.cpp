/*
 * Runs a list of stages in order: Begin starts at index 0, TryContinue steps on, StateChange
 * jumps, and Stop or Break finishes the run. Listeners and stages can call back into the root, so
 * several methods compare `runNumber` before and after such calls and give up if it has changed.
 */
#include "progression/stages/TutorialBase.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "gui/pointers/FloatingGUI.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<TutorialBase&> TutorialBase::OnGlobalStartEvent, TutorialBase::OnGlobalStopEvent;
constinit StaticEvent<TutorialBase&, int> TutorialBase::OnGlobalContinueEvent;
constinit StaticEvent<TutorialBase&, TutorialStage&> TutorialBase::OnGlobalStageBegin, TutorialBase::OnGlobalStageEnd;

void TutorialBase::Describe(TypeBuilder<TutorialBase>& type) {
    type.Base<Component>()
        .Field("Stages", &TutorialBase::Stages)
        .Operation("Begin", &TutorialBase::Begin)
        .Operation("Stop", &TutorialBase::Stop);
}

void TutorialBase::Begin() {
    if (Stages.empty() || IsPlaying()) return RaiseStop();
    isWeak = false;
    isPlaying = true;
    // If this is run 5 and a start listener stops it, FinishRun makes the number 6 and Begin
    // returns without starting a stage.
    const uint32_t began = ++runNumber;
    targets.Entities.clear();
    OnBegin();
    if (runNumber != began) return;
    stageIndex = 0;
    if (Stage()) OnGlobalStageBegin.Raise(*this, *Stage());
    if (runNumber == began) BeginCurrentStageOrStop();
}

void TutorialBase::TryContinue() {
    if (!Stage() || !Stage()->IsComplete() || Player::Current() != Player::Active()) return;
    if (!EndCurrentStage()) return;
    const uint32_t before = runNumber;
    // With 3 stages, leaving index 2 raises the event with 3; no stage is found there, so the root
    // stops.
    OnGlobalContinueEvent.Raise(*this, ++stageIndex);
    if (runNumber == before) BeginCurrentStageOrStop();
}

void TutorialBase::StateChange(const Ref<TutorialStage>& stage) {
    if (!EndCurrentStage()) return;
    SetStage(stage);
    ResetStages(Stages, stageIndex);
    BeginCurrentStageOrStop();
}

void TutorialBase::Stop() {
    if (IsPlaying() && FinishRun()) OnStop();
}

void TutorialBase::Break() {
    if (!IsPlaying()) return;
    SetWeak(true);
    FinishRun();
}

void TutorialBase::Destroy() {
    // The flag and the cleared event must precede Stop, which would otherwise notify both sets of
    // listeners.
    isDestroying = true;
    OnStopEvent.Clear();
    std::erase(active, this);
    Stop();
    GetObject().Destroy();
}

void TutorialBase::OnDestroy() {
    std::erase(active, this);
    isPlaying = false;
    ++runNumber;
    conditions.clear();
    LiftRestrictions();
    run.End();
}

bool TutorialBase::EndCurrentStage() {
    const Ref<TutorialStage> stage = Stage();
    if (!stage || !stage->IsPlaying()) return true;
    const uint32_t before = runNumber;
    OnGlobalStageEnd.Raise(*this, *stage);
    // Checks again because a listener may have ended the stage or the run.
    if (stage && stage->IsPlaying() && runNumber == before) stage->StageEnd();
    return runNumber == before && !(Stage() && Stage()->IsPlaying());
}

void TutorialBase::BeginCurrentStageOrStop() {
    if (const Ref<TutorialStage> stage = Stage()) {
        stage->StageBegin();
    } else {
        Stop();
    }
}

bool TutorialBase::FinishRun() {
    const uint32_t before = runNumber;
    EndCurrentStage();
    if (runNumber != before) return false;
    stageIndex = -1;
    // Must precede OnStop: a weak Tutorial gets its play counted here, and only while Tutorials
    // still has it playing.
    SetWeak(false);
    isPlaying = false;
    ++runNumber;
    LiftRestrictions();
    run.End();
    return true;
}

void TutorialBase::OnBegin() {
    active.push_back(this);
    OnGlobalStartEvent.Raise(*this);
    OnStartEvent.Raise(*this);
}

void TutorialBase::OnStop() {
    FloatingGUI::SetActive();
    FloatingGUI::Hide(this);
    RaiseStop();
}

void TutorialBase::RaiseStop() {
    std::erase(active, this);
    if (!isDestroying) OnGlobalStopEvent.Raise(*this);
    OnStopEvent.Raise(*this);
}

void TutorialBase::RefreshLinks() {
    std::erase_if(Stages, [](const Ref<TutorialStage>& stage) { return !stage; });
    Link(Stages);
}

// A name shorter than four characters is returned whole.
std::optional<std::string> TutorialBase::InstancePrefix() const { return GetObject().Name().substr(0, 4); }

}  // namespace Tolvar::SDK
