/*
 * Keeps the look of a building in step with its construction site. Init subscribes to the events
 * of EntityBuildingController, and their handlers end in CheckState, which works out the mode from
 * the site and updates the mode switcher, the tent and the bubble. A mode listed in delayedModes
 * isn't set by a game event but by the tent's animation event. Taps go to OnTap, which shows the
 * progress, asks for the final price or completes the building.
 */
#include "entities/building/BuildViewController.h"

#include <algorithm>

#include "core/config/IconManager.h"
#include "core/localisation/ExLocalization.h"
#include "engine/log/Log.h"
#include "entities/building/BuildPrompts.h"
#include "entities/building/CCBuildingData.h"
#include "entities/building/EntityBuildingController.h"
#include "entities/building/TentSpawner.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/map/ComponentMapObject.h"
#include "gui/windows/GUIController.h"
#include "items/payment/Payment.h"
#include "presentation/modes/ModeSwitcher.h"
#include "world/bubbles/BubbleIcon.h"
#include "world/bubbles/Bubbles.h"

namespace Tolvar::SDK {

void BuildViewController::Describe(TypeBuilder<BuildViewController>& type) {
    type.Name("BuildViewController")
        .Base<Component>()
        .Field("modes", &BuildViewController::modes)
        .Field("delayedModes", &BuildViewController::delayedModes)
        .Field("tent", &BuildViewController::tent);
}

void BuildViewController::Init(EntityBase& entity, const EntityData&) {
    owner = &entity;
    mapObject = owner->GetData<ComponentMapObjectData>();
    if (!mapObject) return Log::Error("empty ComponentMapObjectData on {}", GetObject().Name());
    if (tent) {
        tent->onAnimatorEvent.Add<&BuildViewController::OnAnimationEvent>(this);
        tent->size = mapObject->WorldSize();
    }
    // These events are shared by all buildings, which is why each handler first compares the
    // entity with the owner.
    EntityBuildingController::OnStartBuild.Add<&BuildViewController::OnStartBuild>(this);
    EntityBuildingController::OnReadyForComplete.Add<&BuildViewController::OnReadyForComplete>(this);
    EntityBuildingController::OnComplete.Add<&BuildViewController::OnComplete>(this);
    if (!owner->IsComplete()) mapObject->OnSelectFirst.Add<&BuildViewController::OnTap>(this);
    if (modes) modes->ResetMode();
    // Catches up with a site that already exists, for which no start event may follow. The second
    // check comes as From::Animation, so it sets even a delayed mode at once.
    OnStartBuild(entity);
    CheckState(From::Animation);
}

// The result is null before Init has set the owner, and also for an entity without building data.
Ref<CCBuildingData> BuildViewController::Site() const {
    return owner ? CustomComponentsController::GetCustomComponent<CCBuildingData>(*owner) : nullptr;
}

// Appearance ----------------------------------------------------------------------------------------------------------

void BuildViewController::OnStartBuild(EntityBase& entity) {
    if (owner != Ref(&entity) || !Site()) return;
    if (const Ref<BubbleNode> node = Bubbles::GetBubbleNode(entity)) bubbles = &node->GroupAdd("TentBubbles");
    CheckState(From::Game);
}

void BuildViewController::OnReadyForComplete(EntityBase& entity) {
    if (owner == Ref(&entity)) CheckState(From::Game);
}

void BuildViewController::OnAnimationEvent() {
    CheckState(From::Animation);
    if (owner && owner->IsComplete()) mapObject->Pump();
}

// The mode is worked out afresh on each call, so repeated calls do no harm. If Normal is delayed,
// OnComplete starts the tent's finish and its check leaves the old mode in place; OnAnimationEvent
// later sets Normal.
void BuildViewController::CheckState(From from) {
    const Ref<CCBuildingData> site = Site();
    const Modes mode = !site || owner->IsComplete() ? Modes::Normal
                       : site->IsReadyForComplete() ? Modes::Completed
                                                    : Modes::Building;
    const bool mustWait = from == From::Game && std::ranges::find(delayedModes, mode) != delayedModes.end();
    if (modes && !mustWait) modes->SetMode(mode);
    // Returning here keeps a finished building from getting a new tent.
    if (mode == Modes::Normal) return;
    ShowTent(mode);
    if (mode == Modes::Completed) ShowBubble();
}

void BuildViewController::ShowTent(Modes mode) {
    if (!tent) return;
    if (!tent->IsWork()) tent->MakeTent();
    if (mode == Modes::Completed) tent->CompleteTent();
}

void BuildViewController::ShowBubble() {
    // The count check prevents a second bubble, since CheckState can run several times in
    // Completed mode. The site can't be null here, because that mode requires one.
    if (bubbles && bubbles->Count() == 0 && !Site()->Price().empty()) {
        ExBubbleIcon::Icon(*bubbles, IconManager::Get(Icons::wip), BubbleType::Drop);
    }
}

void BuildViewController::OnComplete(EntityBase& entity) {
    if (owner != Ref(&entity)) return;
    mapObject->OnSelectFirst.Remove<&BuildViewController::OnTap>(this);
    if (bubbles) bubbles->RemoveGroup(0, 0.1f);
    // The finishing animation plays only if the completed site is on show with a working tent.
    // Otherwise there is no animation to wait for, so the tent is removed and From::Animation
    // skips the delay.
    if (modes && modes->Mode() == static_cast<int>(Modes::Completed) && tent && tent->IsWork()) {
        tent->FinishTent();
        CheckState(From::Game);
    } else {
        if (tent) tent->Clean();
        CheckState(From::Animation);
    }
}

// Taps ----------------------------------------------------------------------------------------------------------------

bool BuildViewController::OnTap(bool isOwn) {
    if (!isOwn) return true;
    const Ref<CCBuildingData> site = Site();
    if (!site) return false;
    // There are three cases: an unfinished site shows its progress with a way to speed it up, a
    // finished one with a price opens the dialog, and a finished one without a price completes at
    // once.
    if (!site->IsReadyForComplete()) {
        GUIController::ShowProgress(owner, {.finishTime = site->EndTime(),
                                            .seconds = site->BuildTime(),
                                            .name = ExLocalization::CapitalLocalize(owner->EntityData().Title()),
                                            .speedUp = Bind<&CCBuildingData::SpeedUp>(site.Get())});
    } else if (!site->Price().empty()) {
        BuildPrompts::AskForFinalizePrice(site->Price(), "tent_item", Bind<&BuildViewController::PayAndOpen>(this));
    } else {
        EntityBuildingController::BuildingComplete(*owner);
    }
    return true;
}

// Checks the site again, because the dialog may have been open for a long time.
void BuildViewController::PayAndOpen() {
    const Ref<CCBuildingData> site = Site();
    if (!site || !site->IsReadyForComplete() || site->IsOpening()) return;
    // The callback holds the entity instead of this view and tests it first, because the entity
    // may be gone when the payment calls back.
    const auto open = [entity = owner] {
        if (entity) EntityBuildingController::BuildingComplete(*entity);
    };
    Payment::Pay(site->Price(), Action<>(owner.Get(), open), {}, "open_tent", owner->ViewGameObject().Get());
}

}  // namespace Tolvar::SDK
