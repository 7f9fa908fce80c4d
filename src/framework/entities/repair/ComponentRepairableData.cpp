/*
 * Keeps the repair terms and progress of one entity, and counts per record how many entities have
 * been started or repaired. That count picks the pack, and with it the price and the unlock
 * condition, for the next entity of the same record. The condition is watched while the entity has
 * a view, and its unlocking leads to `CheckState`. The shared register is emptied before a profile
 * loads and filled again as entities are deserialized. Entities that stay hidden until unlocked
 * also change their visibility here and push draggable objects off their place.
 */
#include <algorithm>
#include <unordered_map>

#include "core/data/JSONHelper.h"
#include "core/runtime/Delay.h"
#include "entities/base/EntityBase.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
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

// The place -----------------------------------------------------------------------------------------------------------

namespace {

// Moves what the player has built on the entity's place to the nearest free one.
void MakeRoom(const EntityBase& entity) {
    constexpr int SearchRings = 50;
    const Ref<MapObject> object = entity.GetData<ComponentMapObjectData>()->GetMapObject();
    if (!object || !Map::IsInitialized()) return;
    // The objects are gathered first and moved afterwards, so the walk over the nodes is finished
    // before the map changes. An object that covers several nodes turns up once for each of them,
    // and the search in the list keeps it from being moved more than once.
    std::vector<Ref<MapObject>> inTheWay;
    for (const Node* node : Map::Instance()->GetNodesInArea(object->BoundingBox())) {
        for (const Node::NodeElement& element : node->Objects()) {
            const Ref<MapObject> other = dynamic_cast<MapObject*>(element.Object.Get());
            if (other && other != object && element.IsGroundLevel() && other->Draggable() &&
                std::ranges::find(inTheWay, other) == inTheWay.end())
                inTheWay.push_back(other);
        }
    }
    for (const Ref<MapObject>& other : inTheWay) {
        Vec3 place;
        // If no free place is found within the search range, the object stays where it is and the
        // others are still tried.
        if (!Map::FindFreeSpace(*other, other->GetObject().Position(), place, SearchRings)) continue;
        other->GetObject().SetPosition(place);
        other->ApplyToMap();
        // During a load, houses are fenced afterwards, and nothing should be heard.
        if (Player::Active()->Loaded()) Map::OnDragFinalize.Raise(*other);
    }
}

// Older versions let the player build on places that are reserved now.
void MakeRoomForAll(PlayerEntities& registry) {
    const auto appeared = [](const EntityBase& entity) {
        const auto data = entity.GetData<ComponentRepairableData>();
        return data && data->HiddenBeforeUnlocked() && entity.ViewGameObject() && entity.ViewGameObject()->IsActive();
    };
    // This runs after the entities have loaded and covers the places that are visible by then.
    // Places that appear later make room in `ChangeVisibility`.
    for (const Ref<EntityBase>& entity : registry.FindAll(appeared)) MakeRoom(*entity);
}

}  // namespace

// The register --------------------------------------------------------------------------------------------------------

namespace {

// The key is the record id, so entities of the same record share one count.
std::unordered_map<int, ComponentRepairableData::Repaired> repairedComponentsDictionary;

}  // namespace

void ComponentRepairableData::Init() {
    // Removing the listeners first lets `Init` run again without registering them twice.
    Player::OnBeforeLoad.Remove<&ClearRegister>();
    Player::OnBeforeLoad.Add<&ClearRegister>();
    PlayerEntities::OnLoaded.Remove<&MakeRoomForAll>();
    PlayerEntities::OnLoaded.Add<&MakeRoomForAll>();
}

void ComponentRepairableData::ClearRegister() { repairedComponentsDictionary.clear(); }

const ComponentRepairableData::Repaired& ComponentRepairableData::GetRepairedComponents(int recordId) {
    // An unknown id gets an empty set here, so the returned reference is valid and its count is 0.
    return repairedComponentsDictionary[recordId];
}

void ComponentRepairableData::MarkAsRepaired(ComponentRepairableData& data) {
    // The set ignores duplicates, so an entity that is marked at its start and again on completion
    // counts once.
    repairedComponentsDictionary[data.Entity()->EntityData().ID()].insert(&data);
}

// State and packs -----------------------------------------------------------------------------------------------------

Ref<ComponentRepairableData> ComponentRepairableData::Of(const EntityBase& entity) {
    return entity.GetData<ComponentRepairableData>();
}

void ComponentRepairableData::SetRepaired(bool value) {
    // Passing false changes the flag but leaves an existing register entry in place.
    isRepaired = value;
    if (isRepaired) MarkAsRepaired(*this);
}

void ComponentRepairableData::SetRepairingFinishTime(const Deadline& end) {
    repairingFinishTime = end;
    // The entity counts from the start of its repair, so the next one of the same record may
    // already get another pack.
    if (end.IsSet()) MarkAsRepaired(*this);
}

bool ComponentRepairableData::IsRepairTimeout() const { return IsRepairing() && repairingFinishTime.IsOver(); }

const ComponentRepairableData::BuildPrice* ComponentRepairableData::GetRepairedDataPack(int count) const {
    // The first match wins, so the order of the packs matters. With `maxCount` values 1 and 3, a
    // count of 0 gives the first pack, and 1 or 2 give the second. At 3 neither matches and the
    // first pack is returned; `Offer` then refuses, because 3 is not below 1.
    if (repairingDataPacks.empty()) return nullptr;
    const auto found = std::ranges::find_if(
        repairingDataPacks, [count](const BuildPrice& pack) { return pack.maxCount > count || pack.maxCount < 0; });
    return found != repairingDataPacks.end() ? &*found : &repairingDataPacks.front();
}

const ComponentRepairableData::BuildPrice* ComponentRepairableData::RepairingData() {
    if (repairingDataPacks.empty()) return nullptr;
    // This test has to come before the count. Once its repair has started, the entity is in the
    // register itself, and the count would no longer be that of the others.
    if (isRepaired || repairingFinishTime.IsSet() || !Entity()) return &repairingDataPacks.front();
    const int count = GetRepairedCount(Entity()->EntityData().ID());
    // The chosen pack is kept until the count reaches its limit: a pack with `maxCount` 3 serves
    // counts 0 to 2 and is looked up again at 3. A negative limit leads to a new lookup on each
    // call, which is harmless because `Watch` ignores an unchanged condition. The lookup can't
    // return null here, since the list isn't empty.
    if (repairingData == nullptr || count >= repairingData->maxCount) {
        repairingData = GetRepairedDataPack(count);
        // Without a view nothing is watched; `OnViewEnable` catches up on that.
        if (View()) Watch(repairingData->repairedRequired);
    }
    return repairingData;
}

Shared<UnlockCondition> ComponentRepairableData::RepairedRequired() {
    const BuildPrice* const pack = RepairingData();
    return pack != nullptr ? pack->repairedRequired : nullptr;
}

// The steps -----------------------------------------------------------------------------------------------------------

bool ComponentRepairableData::IsUnlocked(bool showLockMessage) {
    return ComponentRepairable::PackUnlocked(*this, showLockMessage);
}

void ComponentRepairableData::Offer() {
    // A negative `maxCount` is below any count, so the offer is never made for such a pack. There
    // must be a pack at this point, which `Start` checks before it calls this.
    if (GetRepairedCount(Entity()->EntityData().ID()) < RepairingData()->maxCount) Repair::Offer();
}

void ComponentRepairableData::Ask(const ItemList& price, Action<> confirm) {
    // `AskFor` is reached with a price taken from a pack, so the pack exists here.
    const BuildPrice& pack = *RepairingData();
    GUIController::Elements elements = RepairPrompts::Price(price, pack.paymentTag, std::move(confirm));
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
        // `MakeRepaired` sets the flag without going through `SetRepaired`. A free repair without
        // a timer has never had a finish time either, so this is where it enters the register.
        MarkAsRepaired(*this);
        if (hiddenBeforeUnlocked) ChangeVisibility(true);
        ComponentRepairable::CallRepairEvent(owner);
    }
}

void ComponentRepairableData::CheckState() {
    // This concerns hidden entities that cost something: they appear when their pack unlocks, so
    // that the player can tap them and pay. Free ones stay hidden until `Announce` reports them
    // complete. The check in the base class does nothing for a broken entity with a price, so the
    // two don't interfere.
    if (hiddenBeforeUnlocked && GetState() == State::Broken && !IsUnlockable()) {
        ChangeVisibility(IsUnlocked(false));
    }
    Repair::CheckState();
}

// The view ------------------------------------------------------------------------------------------------------------

void ComponentRepairableData::Watch(const Shared<UnlockCondition>& condition) {
    // Returning early keeps the existing subscription and avoids adding the handler a second time.
    if (watched == condition) return;
    if (watched) {
        // The old condition is released first, so that its unlocking can't trigger a check for a
        // pack that no longer applies.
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
    // Clickability is set before the tests below, so it is right even when there is no view or the
    // view already has the wanted state.
    map->IsClickableSet(this, visible, Priority);
    const Ref<SceneObject> object = View();
    // Repeated checks with the same result end here, so neighbouring objects are moved aside only
    // when the entity really appears.
    if (!object || object->IsActive() == visible) return;
    object->SetActive(visible);
    if (!visible) return;
    // A hidden view has left the map and must occupy its cells again.
    map->OnViewEnable(*object);
    MakeRoom(*Entity());
}

void ComponentRepairableData::OnViewEnable(SceneObject& shown) {
    ComponentData::OnViewEnable(shown);
    if (!IsBroken()) return;
    Watch(RepairedRequired());
    // This check can complete the repair on the spot, for example a free one without a timer, or a
    // hidden free one whose time ran out meanwhile. That is why `IsBroken` is tested again below.
    CheckUnlock();
    if (!IsBroken() || !hiddenBeforeUnlocked) return;
    // An entity with a price is shown if its repair is under way or could be started. A free one
    // stays hidden until it is complete.
    ChangeVisibility(!IsUnlockable() && (IsRepairing() || ComponentRepairable::PackUnlocked(*this)));
}

void ComponentRepairableData::OnViewDisable() {
    ComponentData::OnViewDisable();
    // A null condition just ends the current subscription. `OnViewEnable` sets it up again.
    Watch(nullptr);
}

void ComponentRepairableData::OnDestroy() {
    // A started repair may have a check waiting in the queue, which `Repair::CheckState` filed
    // under this object.
    if (IsRepairing()) Delay::RemoveQueue(this);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> ComponentRepairableData::Serialize() const {
    // Entities that don't take part in repairs save nothing.
    if (!isRepairable) return nullptr;
    const auto saved = MakeShared<JsonObject>();
    saved->Set("isr", isRepaired ? "1" : "0");
    saved->Set("rtm", repairingFinishTime.End());
    return saved;
}

void ComponentRepairableData::Deserialize(const Shared<JsonObject>& saved) {
    // Both values go through their setters so that the register is rebuilt along with the state. A
    // missing "isr" reads as 0 and leaves the entity unrepaired.
    SetRepaired(JSONHelper::Get(saved, "isr", 0) == 1);
    SetRepairingFinishTime(Deadline(JSONHelper::Get<int64_t>(saved, "rtm", 0)));
    // The event comes after both values are set, so listeners see the complete state. It is raised
    // directly, because `Announce` would also change the visibility.
    if (isRepaired) ComponentRepairable::CallRepairEvent(*Entity());
}

}  // namespace Tolvar::SDK
