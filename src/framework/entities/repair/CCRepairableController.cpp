#include <unordered_map>

#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "entities/base/EntityAction.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/repair/CCRepairable.h"
#include "entities/repair/CCRepairableView.h"
#include "entities/repair/RepairPrompts.h"
#include "items/payment/Payment.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&> CCRepairableController::OnRepairStart, CCRepairableController::OnRepairFinished,
    CCRepairableController::OnRepairComplete;

namespace {

std::unordered_map<int, CCRepairableController::Repaired> repairedEntities;

/// Returns the entity's current pack, or null if it has none or needs no repair.
const CCRepairable::BuildPrice* OpenPack(const EntityBase& owner) {
    const auto data = CCRepairableController::GetRepairData(owner);
    return data && data->GetState() != CCRepairable::State::Complete ? data->RepairingData() : nullptr;
}

/// Like `OpenPack`, but also returns null once the repair has started.
const CCRepairable::BuildPrice* PackToStart(const EntityBase& owner) {
    return CCRepairableController::GetRepairState(owner) == CCRepairable::State::Broken ? OpenPack(owner) : nullptr;
}

void AskForEntity(const EntityBase& owner, const std::vector<ItemLight>& price, const std::string& tag,
                  Action<> confirm) {
    GUIController::ShowDialog(
        Language::Get(owner.EntityData().Title()),
        RepairPrompts::Price(ItemLight::AsItems(price), tag, Language::Get("repair_take"), std::move(confirm)));
}

void PayFinalizePrice(EntityBase& owner) {
    if (const CCRepairable::BuildPrice* const pack = OpenPack(owner)) {
        Payment::Pay(ItemLight::AsItems(pack->finalizePrice), EntityAction(owner, CCRepairableController::MakeRepaired),
                     {}, pack->paymentTag, Payment::Options{.object = owner.ViewGameObject().Get()});
    }
}

}  // namespace

void CCRepairableController::Init() {
    Player::OnBeforeLoad.Remove<&Preparing>();
    Player::OnBeforeLoad.Add<&Preparing>();
}

void CCRepairableController::Preparing() { repairedEntities.clear(); }

Ref<CCRepairable> CCRepairableController::GetRepairData(const EntityBase& owner) {
    return CustomComponentsController::GetCustomComponent<CCRepairable>(owner);
}

CCRepairable::State CCRepairableController::GetRepairState(const EntityBase& owner) {
    const auto data = GetRepairData(owner);
    return data ? data->GetState() : CCRepairable::State::Complete;
}

const CCRepairableController::Repaired& CCRepairableController::GetRepairedComponents(int recordId) {
    return repairedEntities[recordId];
}

void CCRepairableController::MarkAsRepaired(EntityBase& owner) {
    repairedEntities[owner.EntityData().ID()].insert(&owner);
}

void CCRepairableController::UnMarkAsRepaired(EntityBase& owner) {
    repairedEntities[owner.EntityData().ID()].erase(&owner);
}

// The steps of a repair -----------------------------------------------------------------------------------------------

bool CCRepairableController::CheckConditions(const CCRepairable::BuildPrice& pack, bool showLockMessage) {
    return !pack.conditions || pack.conditions->IsUnlocked(showLockMessage);
}

void CCRepairableController::RepairStart(EntityBase& owner) {
    const CCRepairable::BuildPrice* const pack = PackToStart(owner);
    if (pack != nullptr && CheckConditions(*pack, true)) TryRepairStart(owner);
}

void CCRepairableController::TryRepairStart(EntityBase& owner) {
    const CCRepairable::BuildPrice* const pack = PackToStart(owner);
    if (pack == nullptr) return;
    if (pack->startPrice.empty()) return StartTimer(owner);
    const auto view = owner.GetViewComponentInChildren<CCRepairableView>();
    if (view && RepairPrompts::OpenWindow(view->WndType(), owner, GetRepairData(owner))) return;
    AskForEntity(owner, pack->startPrice, pack->paymentTag, EntityAction(owner, ConfirmRepair));
}

void CCRepairableController::ConfirmRepair(EntityBase& owner) {
    if (const CCRepairable::BuildPrice* const pack = PackToStart(owner)) {
        Payment::Pay(ItemLight::AsItems(pack->startPrice), EntityAction(owner, StartTimer), {}, pack->paymentTag,
                     owner.ViewGameObject().Get());
    }
}

void CCRepairableController::StartTimer(EntityBase& owner) {
    const CCRepairable::BuildPrice* const pack = PackToStart(owner);
    if (pack == nullptr) return;
    const bool hasTimer = pack->buildTime > 0;
    if (!hasTimer && pack->finalizePrice.empty()) return MakeRepaired(owner);
    // Without a timer the repair is ready at once, so that the start price isn't lost if the second one is declined.
    const auto data = GetRepairData(owner);
    data->repairingFinishTime = Deadline::In(pack->buildTime);
    data->UseThisPack(*pack);
    if (hasTimer) OnRepairStart.Raise(owner);
    CheckState(owner);
    if (!hasTimer) RepairComplete(owner);
}

void CCRepairableController::RepairComplete(EntityBase& owner) {
    const CCRepairable::BuildPrice* const pack = OpenPack(owner);
    if (pack == nullptr || pack->finalizePrice.empty()) return MakeRepaired(owner);
    AskForEntity(owner, pack->finalizePrice, pack->paymentTag, EntityAction(owner, PayFinalizePrice));
}

void CCRepairableController::MakeRepaired(EntityBase& owner) {
    const auto data = GetRepairData(owner);
    if (!data || std::exchange(data->isRepaired, true)) return;
    OnRepairComplete.Raise(owner);
    owner.StateChange(EntityState::IDLE);
}

void CCRepairableController::RepairSpeedUp(EntityBase& owner) {
    if (GetRepairState(owner) == CCRepairable::State::InProgress) GetRepairData(owner)->repairingFinishTime.Finish();
}

void CCRepairableController::CheckState(EntityBase& owner) {
    const auto data = GetRepairData(owner);
    switch (GetRepairState(owner)) {
        case CCRepairable::State::Broken:
            if (!data->IsUnlockable() || !CheckConditions(*data->RepairingData())) return;
            if (data->RepairingData()->buildTime <= 0) return MakeRepaired(owner);
            return Delay::Call(EntityAction(owner, RepairStart));
        case CCRepairable::State::InProgress:
            return Delay::CallInQueueAt(data->repairingFinishTime, EntityAction(owner, CheckState), data,
                                        Delay::Conditions());
        case CCRepairable::State::Ready:
            return OnRepairFinished.Raise(owner);
        case CCRepairable::State::Complete:
            return;
    }
}

}  // namespace Tolvar::SDK
