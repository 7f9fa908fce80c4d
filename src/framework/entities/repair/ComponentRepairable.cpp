#include "entities/repair/ComponentRepairable.h"

#include <algorithm>

#include "core/runtime/Delay.h"
#include "entities/base/EntityAction.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/repair/RepairableViewController.h"
#include "entities/repair/RepairPrompts.h"
#include "items/payment/Payment.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityBase&, const Deadline&> ComponentRepairable::OnRepairStart;
constinit StaticEvent<EntityBase&> ComponentRepairable::OnRepairFinished, ComponentRepairable::OnRepaired;
constinit StaticEvent<bool(EntityBase&)> ComponentRepairable::OnCanRepair;

void ComponentRepairableSettings::Describe(TypeBuilder<ComponentRepairableSettings>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentRepairableSettings").Base<ComponentSettings>();
}

void ComponentRepairable::Describe(TypeBuilder<ComponentRepairable>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentRepairable").Base<ComponentController>();
}

namespace {

/// Returns null unless the entity is broken and has a pack.
Ref<ComponentRepairableData> BrokenData(const EntityBase& owner) {
    const auto data = owner.GetData<ComponentRepairableData>();
    return data && data->IsBroken() && data->RepairingData() != nullptr ? data : nullptr;
}

void AskWithPack(const ComponentRepairableData::BuildPrice& pack, const ItemList& price, Action<> confirm) {
    GUIController::Elements elements =
        RepairPrompts::Price(price, ComponentRepairable::paymentTag, Language::Get("repair_take"), std::move(confirm));
    if (pack.useDialogMob)
        elements.push_back(GUIController::AddMob(pack.mobID, pack.startAnimation, pack.mobTag.Text()));
    GUIController::ShowDialog(pack.dialogTitleTag.Text(), elements);
}

// Moves an entity to the nearest free place if something else stands on its own.
void GiveWay(EntityBase& owner) {
    constexpr int SearchRings = 50;
    const Ref<MapObject>& object = owner.GetData<ComponentMapObjectData>()->GetMapObject();
    if (!object || !Map::IsInitialized()) return;
    const auto isFree = [&](const Node* node) { return node->IsFree(object.Get()); };
    if (std::ranges::all_of(Map::Instance()->GetNodesInArea(object->BoundingBox()), isFree)) return;
    Vec3 place;
    if (!Map::FindFreeSpace(*object, owner.ViewObjectWorldPosition(), place, SearchRings)) return;
    owner.SetViewObjectWorldPosition(place);
    object->ApplyToMap();
}

// The player may have built where the entity appears.
void Reveal(EntityBase& owner, ComponentRepairableData& data) {
    data.ChangeVisibility(true);
    GiveWay(owner);
    // While the town loads, the other entities may not be on the map yet.
    Delay::CallInQueueLate(EntityAction(owner, GiveWay), &data);
}

void FinishRepair(EntityBase& owner) {
    const auto data = BrokenData(owner);
    if (!data) return;
    data->SetRepaired(true);
    if (data->HiddenBeforeUnlocked()) Reveal(owner, *data);
    ComponentRepairable::CallRepairEvent(owner);
}

}  // namespace

bool ComponentRepairable::PackUnlocked(ComponentRepairableData& data, bool showLockMessage) {
    if (!OnCanRepair.IsEmpty() && !OnCanRepair.Any(*data.Entity())) return false;
    const Shared<UnlockCondition> condition = data.RepairedRequired();
    return !condition || condition->IsUnlocked(showLockMessage);
}

void ComponentRepairable::RepairStart(EntityBase& owner) {
    const auto data = BrokenData(owner);
    if (!data || data->IsRepairing() || !PackUnlocked(*data, true)) return;
    const ComponentRepairableData::BuildPrice& pack = *data->RepairingData();
    if (ComponentRepairableData::GetRepairedCount(owner.EntityData().ID()) >= pack.maxCount) return;
    const ItemList price = ItemLight::AsItems(pack.StartPrice);
    if (price.empty()) return StartTimer(owner);
    const auto view = owner.GetViewComponentInChildren<RepairableViewModeController>();
    if (view && RepairPrompts::OpenWindow(view->WndType(), owner, data)) return;
    AskWithPack(pack, price, EntityAction(owner, [price](EntityBase& entity) { TryRepairStart(entity, price); }));
}

void ComponentRepairable::ConfirmRepair(EntityBase& owner) {
    if (const auto data = BrokenData(owner))
        TryRepairStart(owner, ItemLight::AsItems(data->RepairingData()->StartPrice));
}

void ComponentRepairable::TryRepairStart(EntityBase& owner, const ItemList& price) {
    const auto data = BrokenData(owner);
    if (!data || data->IsRepairing()) return;
    Payment::Pay(price, EntityAction(owner, StartTimer), {}, paymentTag, owner.ViewGameObject().Get());
}

void ComponentRepairable::StartTimer(EntityBase& owner) {
    const auto data = BrokenData(owner);
    if (!data) return;
    const ComponentRepairableData::BuildPrice& pack = *data->RepairingData();
    if (pack.time > 0) {
        data->SetRepairingFinishTime(Deadline::In(pack.time));
        OnRepairStart.Raise(owner, data->RepairingFinishTime());
        return CheckState(owner);
    }
    if (pack.FinalizePrice.empty()) return FinishRepair(owner);
    // The repair counts as finished, so that the start price isn't lost if the player declines the second one.
    data->SetRepairingFinishTime(Deadline::In(0));
    CheckState(owner);
    RepairComplete(owner);
}

void ComponentRepairable::RepairComplete(EntityBase& owner) {
    const auto data = BrokenData(owner);
    if (!data) return;
    const ComponentRepairableData::BuildPrice& pack = *data->RepairingData();
    const ItemList price = ItemLight::AsItems(pack.FinalizePrice);
    if (price.empty()) return FinishRepair(owner);
    AskWithPack(pack, price, EntityAction(owner, [price](EntityBase& entity) { TryRepairComplete(entity, price); }));
}

void ComponentRepairable::TryRepairComplete(EntityBase& owner, const ItemList& price) {
    if (!BrokenData(owner)) return;
    Payment::Pay(price, EntityAction(owner, FinishRepair), {}, paymentTag, owner.ViewGameObject().Get());
}

void ComponentRepairable::CheckState(EntityBase& owner) {
    const auto data = BrokenData(owner);
    if (!data) return;
    if (data->IsRepairTimeout()) {
        RepairTimeout(owner);
        // A hidden entity can't be tapped, so nothing else would complete its repair.
        if (data->HiddenBeforeUnlocked() && data->IsUnlockable()) FinishRepair(owner);
    } else if (data->IsRepairing()) {
        Delay::CallInQueueAt(data->RepairingFinishTime(), EntityAction(owner, CheckState), data, Delay::Conditions());
    } else if (!data->IsUnlockable()) {
        if (data->HiddenBeforeUnlocked()) data->ChangeVisibility(PackUnlocked(*data));
    } else if (PackUnlocked(*data)) {
        if (data->RepairingData()->time <= 0) return FinishRepair(owner);
        Delay::Call(EntityAction(owner, RepairStart));
    }
}

}  // namespace Tolvar::SDK
