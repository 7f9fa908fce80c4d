#include <algorithm>
#include <unordered_map>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "entities/base/EntityAction.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/RepairPrompts.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void ComponentRepairableData::Describe(TypeBuilder<ComponentRepairableData>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentRepairableData")
        .Base<ComponentData>()
        .Field("isRepairable", &ComponentRepairableData::isRepairable)
        .Field("hiddenBeforeUnlocked", &ComponentRepairableData::hiddenBeforeUnlocked)
        .Field("repairingDataPacks", &ComponentRepairableData::repairingDataPacks);
}

void ComponentRepairableData::BuildPrice::Describe(TypeBuilder<BuildPrice>& type) {
    type.Field("maxCount", &BuildPrice::maxCount)
        .Field("repairedRequired", &BuildPrice::repairedRequired)
        .Field("dialogTitleTag", &BuildPrice::dialogTitleTag)
        .Field("useDialogMob", &BuildPrice::useDialogMob)
        .Field("mobTag", &BuildPrice::mobTag)
        .Field("mobID", &BuildPrice::mobID)
        .Field("startAnimation", &BuildPrice::startAnimation)
        .Field("StartPrice", &BuildPrice::StartPrice)
        .Field("FinalizePrice", &BuildPrice::FinalizePrice)
        .Field("time", &BuildPrice::time)
        .Field("Rewards", &BuildPrice::Rewards);
}

// The register --------------------------------------------------------------------------------------------------------

namespace {

std::unordered_map<int, ComponentRepairableData::Repaired> repairedComponentsDictionary;

}  // namespace

void ComponentRepairableData::Init() {
    Player::OnBeforeLoad.Remove<&ClearRegister>();
    Player::OnBeforeLoad.Add<&ClearRegister>();
}

void ComponentRepairableData::ClearRegister() { repairedComponentsDictionary.clear(); }

const ComponentRepairableData::Repaired& ComponentRepairableData::GetRepairedComponents(int recordId) {
    return repairedComponentsDictionary[recordId];
}

void ComponentRepairableData::MarkAsRepaired(ComponentRepairableData& data) {
    repairedComponentsDictionary[data.Entity()->EntityData().ID()].insert(&data);
}

// State and packs -----------------------------------------------------------------------------------------------------

Ref<ComponentRepairableData> ComponentRepairableData::Of(const EntityBase& entity) {
    return entity.GetData<ComponentRepairableData>();
}

void ComponentRepairableData::SetRepaired(bool value) {
    isRepaired = value;
    if (isRepaired) MarkAsRepaired(*this);
}

void ComponentRepairableData::SetRepairingFinishTime(const Deadline& end) {
    repairingFinishTime = end;
    if (end.IsSet()) MarkAsRepaired(*this);
}

bool ComponentRepairableData::IsRepairTimeout() const { return IsRepairing() && repairingFinishTime.IsOver(); }

const ComponentRepairableData::BuildPrice* ComponentRepairableData::GetRepairedDataPack(int count) const {
    if (repairingDataPacks.empty()) return nullptr;
    const auto found = std::ranges::find_if(
        repairingDataPacks, [count](const BuildPrice& pack) { return pack.maxCount > count || pack.maxCount < 0; });
    return found != repairingDataPacks.end() ? &*found : &repairingDataPacks.front();
}

const ComponentRepairableData::BuildPrice* ComponentRepairableData::RepairingData() {
    if (repairingDataPacks.empty()) return nullptr;
    if (isRepaired || repairingFinishTime.IsSet() || !Entity()) return &repairingDataPacks.front();
    const int count = GetRepairedCount(Entity()->EntityData().ID());
    if (repairingData == nullptr || count >= repairingData->maxCount) {
        repairingData = GetRepairedDataPack(count);
        if (View()) Watch(repairingData->repairedRequired);
    }
    return repairingData;
}

Shared<UnlockCondition> ComponentRepairableData::RepairedRequired() {
    const BuildPrice* const pack = RepairingData();
    return pack != nullptr ? pack->repairedRequired : nullptr;
}

// The steps -----------------------------------------------------------------------------------------------------------

namespace {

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

}  // namespace

bool ComponentRepairableData::IsUnlocked(bool showLockMessage) {
    return ComponentRepairable::PackUnlocked(*this, showLockMessage);
}

void ComponentRepairableData::Offer() {
    if (GetRepairedCount(Entity()->EntityData().ID()) < RepairingData()->maxCount) Repair::Offer();
}

void ComponentRepairableData::Ask(const ItemList& price, Action<> confirm) {
    const BuildPrice& pack = *RepairingData();
    GUIController::Elements elements =
        RepairPrompts::Price(price, pack.paymentTag, Language::Get("repair_take"), std::move(confirm));
    if (pack.useDialogMob)
        elements.push_back(GUIController::AddMob(pack.mobID, pack.startAnimation, pack.mobTag.Text()));
    GUIController::ShowDialog(pack.dialogTitleTag.Text(), elements);
}

void ComponentRepairableData::Announce(State reached) {
    EntityBase& owner = *Entity();
    if (reached == State::InProgress) {
        ComponentRepairable::OnRepairStart.Raise(owner, repairingFinishTime);
    } else if (reached == State::Ready) {
        ComponentRepairable::RepairTimeout(owner);
        // A hidden entity can't be tapped, so nothing else would complete its repair.
        if (hiddenBeforeUnlocked && IsUnlockable()) MakeRepaired();
    } else {
        MarkAsRepaired(*this);
        if (hiddenBeforeUnlocked) Reveal(owner, *this);
        ComponentRepairable::CallRepairEvent(owner);
    }
}

void ComponentRepairableData::CheckState() {
    if (hiddenBeforeUnlocked && GetState() == State::Broken && !IsUnlockable()) {
        ChangeVisibility(IsUnlocked(false));
    }
    Repair::CheckState();
}

// The view ------------------------------------------------------------------------------------------------------------

void ComponentRepairableData::Watch(const Shared<UnlockCondition>& condition) {
    if (watched == condition) return;
    if (watched) {
        watched->OnUnlocked().Remove<&ComponentRepairableData::CheckUnlock>(this);
        watched->Unsubscribe();
    }
    watched = condition;
    if (!watched) return;
    watched->Init(Player::Active());
    watched->OnUnlocked().Add<&ComponentRepairableData::CheckUnlock>(this);
}

void ComponentRepairableData::ChangeVisibility(bool visible) {
    constexpr uint8_t Priority = 100;
    const auto map = Entity()->GetData<ComponentMapObjectData>();
    map->IsClickableSet(this, visible, Priority);
    const Ref<SceneObject> object = View();
    if (!object || object->IsActive() == visible) return;
    object->SetActive(visible);
    // A hidden view has left the map and must occupy its cells again.
    if (visible) map->OnViewEnable(*object);
}

void ComponentRepairableData::OnViewEnable(SceneObject& shown) {
    ComponentData::OnViewEnable(shown);
    if (!IsBroken()) return;
    Watch(RepairedRequired());
    CheckUnlock();
    if (!IsBroken() || !hiddenBeforeUnlocked) return;
    ChangeVisibility(!IsUnlockable() && (IsRepairing() || ComponentRepairable::PackUnlocked(*this)));
}

void ComponentRepairableData::OnViewDisable() {
    ComponentData::OnViewDisable();
    Watch(nullptr);
}

void ComponentRepairableData::OnDestroy() {
    if (IsRepairing()) Delay::RemoveQueue(this);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> ComponentRepairableData::Serialize() const {
    if (!isRepairable) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    saved->Set("isr", isRepaired ? "1" : "0");
    saved->Set("rtm", repairingFinishTime.End());
    return saved;
}

void ComponentRepairableData::Deserialize(const Shared<JsonObject>& saved) {
    SetRepaired(JSONHelper::Get(saved, "isr", 0) == 1);
    SetRepairingFinishTime(Deadline(JSONHelper::Get<int64_t>(saved, "rtm", 0)));
    if (isRepaired) ComponentRepairable::CallRepairEvent(*Entity());
}

}  // namespace Tolvar::SDK
