/*
 * Shows the state of an entity's repair, either by switching modes or with a tent over the
 * building. Both views set themselves up in `SubInit` and follow the controller's three events
 * only while the repair isn't complete. The handlers don't use the event's argument but read the
 * owner's state anew, so repeated events do no harm.
 */
#include "entities/repair/CCRepairableView.h"

#include "core/localisation/Language.h"
#include "entities/base/EntityBase.h"
#include "entities/building/TentSpawner.h"
#include "entities/map/ComponentMapObject.h"
#include "presentation/modes/ModeSwitcher.h"

namespace Tolvar::SDK {

namespace {

constexpr StaticEvent<EntityBase&>* RepairStateEvents[] = {&CCRepairableController::OnRepairStart,
                                                           &CCRepairableController::OnRepairFinished,
                                                           &CCRepairableController::OnRepairComplete};

}  // namespace

void CCRepairableView::Describe(TypeBuilder<CCRepairableView>& type) {
    type.Name("CCRepairableView")
        .Base<RepairViewBase>()
        .Field("modeSwitcher", &CCRepairableView::modeSwitcher)
        .Field("repairWindow", &CCRepairableView::repairWindow);
}

void CCRepairableView::SubInit() {
    if (modeSwitcher) modeSwitcher->ResetMode();
    CheckState();
    // Nothing follows `Complete`, so the view needs no events. The mode has already been set by
    // then.
    if (mode == CCRepairable::State::Complete) return;
    for (auto* event : RepairStateEvents) Follow(*event, [this] { CheckState(); });
}

void CCRepairableView::CheckState() {
    mode = CCRepairableController::GetRepairState(*owner);
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

// The tent ------------------------------------------------------------------------------------------------------------

void CCRepairableTentView::Describe(TypeBuilder<CCRepairableTentView>& type) {
    type.Name("CCRepairableTentView")
        .Base<RepairViewBase>()
        .Field("progressTitleTag", &CCRepairableTentView::progressTitleTag)
        .Field("tent", &CCRepairableTentView::tent);
}

void CCRepairableTentView::SubInit() {
    if (tent) {
        // The tent is sized and cleaned even for a completed repair, so that none is left standing
        // when the method returns early.
        tent->size = map->Size();
        tent->Clean();
    }
    if (CCRepairableController::GetRepairState(*owner) == CCRepairable::State::Complete) return;
    for (auto* event : RepairStateEvents) Follow(*event, [this] { SetTentMode(); });
    subscriptions.Add<&CCRepairableTentView::OnTap>(map->OnSelectFirst, this);
    SetTentMode();
}

void CCRepairableTentView::SetTentMode() {
    const CCRepairable::State state = CCRepairableController::GetRepairState(*owner);
    // Comes before the check for a tent, so that a view without one also stops listening.
    if (state == CCRepairable::State::Complete) UnSubscribe();
    if (!tent) return;
    if (state == CCRepairable::State::Broken) return tent->Clean();
    if (state == CCRepairable::State::Complete) return tent->FinishTent();
    // A view created when the repair is already `Ready` has no tent yet, so it is made first and
    // completed right after. `IsWork` prevents a second tent when `OnRepairFinished` is raised
    // repeatedly.
    if (!tent->IsWork()) tent->MakeTent();
    if (state == CCRepairable::State::Ready) tent->CompleteTent();
}

bool CCRepairableTentView::OnTap(bool isOwn) {
    if (!isOwn) return true;
    const auto data = CCRepairable::Of(*owner);
    // The assigned tag takes precedence over the title of the entity's record.
    const std::string title = progressTitleTag.IsAssigned() ? progressTitleTag.Tag() : owner->EntityData().Title();
    return data && data->HandleTap(Language::Get(title));
}

void CCRepairableTentView::SpeedUp() {
    // Does nothing while the view has no owner or the owner has no repair component.
    if (const auto data = owner ? CCRepairable::Of(*owner) : nullptr) data->SpeedUp();
}

}  // namespace Tolvar::SDK
