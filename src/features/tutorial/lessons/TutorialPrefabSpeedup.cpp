/*
 * Leads the player through a speed-up as a small state machine driven by events. OnBegin picks the
 * queue to teach with, then listens for the speed-up button, for the end of production and for the
 * progress of a building site. Each event selects a stage through UpdateStage, which replaces the
 * speech and hands over to the method that asks for the next step. When the button appears or goes
 * away, the stage is worked out again from the current state, so the player may leave the panel
 * and come back. The branch completes when the last stage finds nothing left to open.
 */
#include "tutorial/lessons/TutorialPrefabSpeedup.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "entities/building/CCBuildingData.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "gui/pointers/FloatingGUI.h"
#include "itemgui/speedup/UISpeedUpButton.h"
#include "items/payment/GamePricing.h"
#include "tutorial/lessons/Guidance.h"
#include "tutorial/stages/TargetObjects.h"

namespace Tolvar::SDK {

namespace {

// The permission is registered under the branch itself, which is the key that OnEnd passes to
// Disallow. With another key it would outlast the branch.
void AllowOnly(const TutorialStage& branch, EntityBase& entity) {
    GameCamera::Allow(&branch, Restrictions::None, std::vector<Ref<IObjectGetter>>{&entity});
}

void BringIntoView(const EntityBase& entity) {
    GameCamera::Instance()->Show(entity.ViewObjectWorldPosition());
    GameCamera::Instance()->MakeRoomForSpeech();
    GameCamera::Instance()->Zoom(ZoomLevel::Normal);
}

}  // namespace

void TutorialPrefabSpeedup::Describe(TypeBuilder<TutorialPrefabSpeedup>& type) {
    type.Base<TutorialPrefab>()
        .Constant("Name", "Entities/SpeedUp")
        .Field("TextNoJobs", &TutorialPrefabSpeedup::TextNoJobs)
        .Field("TextTap", &TutorialPrefabSpeedup::TextTap)
        .Field("TextSpeedup", &TutorialPrefabSpeedup::TextSpeedup)
        .Field("UnblockOpenPart", &TutorialPrefabSpeedup::UnblockOpenPart)
        .Field("UnblockSpeedUpPart", &TutorialPrefabSpeedup::UnblockSpeedUpPart)
        .Field("OpenTents", &TutorialPrefabSpeedup::OpenTents)
        .Field("InstantComplete", &TutorialPrefabSpeedup::InstantComplete)
        .Field("FreeSpeedup", &TutorialPrefabSpeedup::FreeSpeedup)
        .Field("UseSecondarySpeedupButton", &TutorialPrefabSpeedup::UseSecondarySpeedupButton)
        .Field("SpeakerObject", &TutorialPrefabSpeedup::SpeakerObject);
}

void TutorialPrefabSpeedup::OnBegin() {
    job = nullptr;
    // Stops at the first queue that has a job. If there is none, the queue of the last target is
    // kept, and only a null one ends the branch with the error below.
    for (const Ref<EntityBase>& target : GetTargets()) {
        job = target->GetData<ComponentJobQueueData>();
        if (job && job->GotJob()) break;
    }
    if (!job) {
        const SceneObject* parent = GetObject().Parent();
        Log::Error("[{} {}] No targets or targets does not have Job component", parent ? parent->Name() : "", name());
        return Complete();
    }
    // The event is static, so the handler affects prices beyond this job's. OnEnd has to remove
    // the same binding, and therefore FreeSpeedup must not change while the branch runs.
    if (FreeSpeedup) GamePricing::TimePriceCalculate.Add(Bind<&TutorialPrefabSpeedup::MakeFree>(this));
    Listen(job->OnProduceFinish, [this] { UpdateStage(StageType::OpenUp); });
    // A site needs two more events: becoming ready asks the player to open it, and being opened
    // completes the branch. The first counts for the chosen entity alone, the second for any of
    // the targets.
    if (!job->Entity()->IsComplete()) {
        Listen(EntityBuildingController::OnComplete, [this](EntityBase& built) {
            if (std::ranges::count(Targets(), Ref(&built)) > 0) Complete();
        });
        Listen(EntityBuildingController::OnReadyForComplete, [this](EntityBase& ready) {
            if (job && job->Entity() == &ready) UpdateStage(StageType::OpenUp);
        });
    }
    Listen(UISpeedUpButton::OnShow, [this] { OnButtonShown(); });
    Listen(UISpeedUpButton::OnHide, [this] { UpdateStage(StageWithoutButton()); });
    AddPause();
    // The button may already be on screen when the branch begins, in which case waiting for OnShow
    // alone would miss it.
    UpdateStage(IsButtonAimedAtJob() ? StageType::DoSpeedup : StageWithoutButton());
    // This follows the subscriptions and the first stage, so that finish events raised by these
    // calls find their handlers in place.
    if (!InstantComplete || !job) return;
    EntityBuildingController::FreeSpeedUp(*job->Entity());
    if (job) job->DoCurrentJob();
}

void TutorialPrefabSpeedup::OnEnd() {
    subscriptions.Clear();
    if (FreeSpeedup) GamePricing::TimePriceCalculate.Remove(Bind<&TutorialPrefabSpeedup::MakeFree>(this));
    Guidance::HideAll(*this);
    GameCamera::Disallow(this);
}

// A factory's panel may show the button although nothing is being made, and then there is nothing to press it for.
bool TutorialPrefabSpeedup::IsButtonAimedAtJob() const {
    return job && job->GotJob() &&
           UISpeedUpButton::GotTarget(!UseSecondarySpeedupButton, std::vector<Ref<EntityBase>>{job->Entity()});
}

// Select means that there is still something to speed up: a job, or a site that isn't ready. A
// ready site without a job gives OpenUp, and so does an idle finished building, for which
// AskToOpen completes the branch at once.
TutorialPrefabSpeedup::StageType TutorialPrefabSpeedup::StageWithoutButton() const {
    if (!job || !job->Entity()) return StageType::OpenUp;
    const auto site = CustomComponentsController::GetCustomComponent<CCBuildingData>(*job->Entity());
    return job->GotJob() || (site && !site->IsReadyForComplete()) ? StageType::Select : StageType::OpenUp;
}

void TutorialPrefabSpeedup::OnButtonShown() {
    // While a target is under construction, any shown button will do, because IsButtonAimedAtJob
    // insists on a job in the queue.
    const bool isBuilding = std::ranges::any_of(GetTargets(), [](const auto& target) { return !target->IsComplete(); });
    if (isBuilding || IsButtonAimedAtJob()) UpdateStage(StageType::DoSpeedup);
}

void TutorialPrefabSpeedup::UpdateStage(StageType next) {
    stage = next;
    // Events can still arrive after completion. They may change the stage but must not bring back
    // speeches or arrows.
    if (IsComplete()) return;
    if (!job || !job->Entity()) return Complete();
    Guidance::HideSpeech(*this);
    switch (stage) {
        case StageType::Select:
            return AskToTap(*job->Entity());
        case StageType::DoSpeedup:
            return AskToSpeedUp();
        case StageType::OpenUp:
            return AskToOpen(*job->Entity());
    }
}

void TutorialPrefabSpeedup::AskToTap(EntityBase& entity) {
    if (UnblockOpenPart) {
        GameCamera::Allow(this, Restrictions::Everything);
    } else {
        AllowOnly(*this, entity);
    }
    const auto place = entity.GetData<ComponentMapObjectData>();
    FloatingGUI::ArrowShow(&RootComponent(*this), entity.ViewGameObject(), Up * (place ? place->TentHeight() : 1));
    Guidance::Say(*this, TextTap, TutorialPosition::OverHead, SpeakerObject);
    BringIntoView(entity);
}

void TutorialPrefabSpeedup::AskToSpeedUp() {
    const Ref<UISpeedUpButton> marker = UISpeedUpButton::Current(!UseSecondarySpeedupButton);
    // The button can be gone by now. StageWithoutButton never returns DoSpeedup, so this call back
    // into UpdateStage can't loop.
    if (!marker) return UpdateStage(StageWithoutButton());
    const Ref<SceneObject> button = &marker->GetObject();
    if (UnblockSpeedUpPart) {
        GameCamera::Allow(this, Restrictions::Everything);
    } else {
        UITargets() = {button};
        TargetLists().Allow(this, Restrictions::None, StageTargets::Kinds::UI);
    }
    // The panel may be laid out only at the end of this frame.
    Delay::Call(Action<>(this, [this, button, begun = Phase()] {
        // By the time of the delayed call the branch may have moved on or begun anew. Comparing
        // both phase and stage keeps the arrow off a button that is no longer asked for.
        if (Phase() == begun && stage == StageType::DoSpeedup) Guidance::PointAtButton(*this, button);
    }));
    Guidance::Say(*this, TextSpeedup, TutorialPosition::TopRight, SpeakerObject);
}

void TutorialPrefabSpeedup::AskToOpen(EntityBase& entity) {
    AllowOnly(*this, entity);
    // Ends the lesson for a finished building, which is how the end of an ordinary job completes
    // the branch. Without OpenTents a site that is merely ready is enough; otherwise the
    // OnComplete handler from OnBegin ends the wait.
    if (entity.IsComplete() || !OpenTents) return Complete();
    Guidance::Say(*this, TextNoJobs, TutorialPosition::TopLeft, SpeakerObject);
    FloatingGUI::ArrowShow(&RootComponent(*this), entity.ViewGameObject());
    BringIntoView(entity);
}

}  // namespace Tolvar::SDK
