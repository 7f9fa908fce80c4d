#include "entities/repair/CCRepairableView.h"

#include "entities/base/EntityAction.h"
#include "entities/building/TentSpawner.h"
#include "entities/map/ComponentMapObject.h"
#include "gui/windows/GUIController.h"
#include "items/payment/Payment.h"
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
    if (state == CCRepairable::State::Complete) UnSubscribe();
    if (!tent) return;
    if (state == CCRepairable::State::Broken) return tent->Clean();
    if (state == CCRepairable::State::Complete) return tent->FinishTent();
    if (!tent->IsWork()) tent->MakeTent();
    if (state == CCRepairable::State::Ready) tent->CompleteTent();
}

bool CCRepairableTentView::OnTap(bool isOwn) {
    if (!isOwn) return true;
    switch (CCRepairableController::GetRepairState(*owner)) {
        case CCRepairable::State::Broken:
            CCRepairableController::RepairStart(*owner);
            return true;
        case CCRepairable::State::Ready:
            CCRepairableController::RepairComplete(*owner);
            return true;
        case CCRepairable::State::Complete:
            return false;
        case CCRepairable::State::InProgress:
            break;
    }
    const auto data = CCRepairableController::GetRepairData(*owner);
    const CCRepairable::BuildPrice* const pack = data->RepairingData();
    GUIController::ShowProgress(
        owner,
        {.finishTime = data->RepairingFinishTime(),
         .seconds = pack != nullptr ? pack->buildTime : 0,
         .name = Language::Get(progressTitleTag.IsAssigned() ? progressTitleTag.Tag() : owner->EntityData().Title()),
         .speedUp = Bind<&CCRepairableTentView::SpeedUp>(this)});
    return true;
}

void CCRepairableTentView::SpeedUp() {
    if (!owner || CCRepairableController::GetRepairState(*owner) != CCRepairable::State::InProgress) return;
    const auto finish = [view = Ref(this)](EntityBase& entity) {
        CCRepairableController::RepairSpeedUp(entity);
        if (view) view->SetTentMode();
    };
    Payment::PaySpeedUp(CCRepairableController::GetRepairData(*owner)->RepairingFinishTime(),
                        EntityAction(*owner, finish), "speedup_repair", &GetObject());
}

}  // namespace Tolvar::SDK
