/*
 * Turns the repair state of an entity into a display mode and, in the derived class, a tent.
 * Repair events and set-up both end in `CheckState`, which works out the mode afresh from the
 * entity's data. Its argument tells where the call came from: modes listed as delayed are skipped
 * for game events and wait for a call on behalf of the animation. Taps are passed on to the repair
 * until it is complete.
 */
#include "entities/repair/RepairableViewController.h"

#include "core/extensions/ExList.h"
#include "core/localisation/Language.h"
#include "entities/base/EntityBase.h"
#include "entities/building/TentSpawner.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/repair/ComponentRepairable.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

void RepairableViewModeController::Describe(TypeBuilder<RepairableViewModeController>& type) {
    type.Name("RepairableViewModeController")
        .Base<RepairViewBase>()
        .Field("modeSwitcher", &RepairableViewModeController::modeSwitcher)
        .Field("delayedModes", &RepairableViewModeController::delayedModes)
        .Field("customTitle", &RepairableViewModeController::customTitle)
        .Field("progressTitleTag", &RepairableViewModeController::progressTitleTag)
        .Field("repairWindow", &RepairableViewModeController::repairWindow);
}

void RepairableViewModeController::SubInit() {
    data = owner->GetData<ComponentRepairableData>();
    Follow(ComponentRepairable::OnRepairStart, [this] { CheckState(From::Game); });
    Follow(ComponentRepairable::OnRepairFinished, [this] { CheckState(From::Game); });
    Follow(ComponentRepairable::OnRepaired, [this] { OnRepaired(); });
    // An entity that is already repaired needs no tap handler.
    if (data->IsBroken()) subscriptions.Add<&RepairableViewModeController::OnTap>(map->OnSelectFirst, this);
    if (modeSwitcher) modeSwitcher->ResetMode();
    // Set-up counts as an animation call so that a delayed mode is shown at once.
    CheckState(From::Animation);
}

void RepairableViewModeController::CheckState(From from) {
    if (!data) return;
    // The order matters: `IsRepairing` stays true after the time is over, so the timeout has to be
    // tested before it.
    const Modes wanted = !data->IsBroken()         ? Modes::Normal
                         : data->IsRepairTimeout() ? Modes::Completed
                         : data->IsRepairing()     ? Modes::Repairing
                                                   : Modes::Broken;
    if (from == From::Game && ExList::Contains(delayedModes, wanted)) return;
    mode = wanted;
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

void RepairableViewModeController::OnRepaired() {
    // From now on taps on the entity no longer reach the repair.
    subscriptions.Remove<&RepairableViewModeController::OnTap>(map->OnSelectFirst, this);
    CheckState(From::Game);
}

bool RepairableViewModeController::OnTap(bool isOwn) {
    // Taps with `isOwn` false skip the repair and return true.
    return !isOwn ||
           data->HandleTap(customTitle ? progressTitleTag.Text() : Language::Get(owner->EntityData().Title()));
}

void RepairableViewModeController::SpeedUp() {
    if (data) data->SpeedUp();
}

// The tent ------------------------------------------------------------------------------------------------------------

void RepairableViewController::Describe(TypeBuilder<RepairableViewController>& type) {
    type.Name("RepairableViewController")
        .Base<RepairableViewModeController>()
        .Field("tent", &RepairableViewController::tent);
}

void RepairableViewController::SubInit() {
    // The tent is sized and cleaned before the base set-up, which triggers the first state check.
    if (tent) {
        subscriptions.Add<&RepairableViewController::OnAnimationEvent>(tent->onAnimatorEvent, this);
        tent->size = map->WorldSize();
        tent->Clean();
    }
    RepairableViewModeController::SubInit();
    // This has to follow the base set-up, which fetches `data`. It is needed because the check
    // made there counts as an animation call and leaves the tent alone.
    SetTentMode();
}

void RepairableViewController::CheckState(From from) {
    if (from == From::Game) SetTentMode();
    RepairableViewModeController::CheckState(from);
}

void RepairableViewController::OnRepaired() {
    // This is read before `FinishTent`, which may change the answer.
    const bool isCovered = tent && tent->IsWork();
    if (isCovered) tent->FinishTent();
    RepairableViewModeController::OnRepaired();
    // Without a tent, no animation event will come to apply a delayed mode.
    if (!isCovered) CheckState(From::Animation);
}

void RepairableViewController::SetTentMode() {
    if (!tent || !data->IsRepairing()) return;
    // If the time is already over when the view appears, the tent is put up and completed in the
    // same call.
    if (!tent->IsWork()) tent->MakeTent();
    if (data->IsRepairTimeout()) tent->CompleteTent();
}

}  // namespace Tolvar::SDK
