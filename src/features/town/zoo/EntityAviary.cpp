/*
 * Runs the zoo's enclosures and the animals in them. A repair event passes through NoteRepaired to
 * OpenForAnimals, which creates the first animal and asks for a request; after that, the clock
 * tick asks again until the cooldown is over. A completed request restarts the cooldown and pays
 * its rewards. For animals, the code counts the free places in repaired, complete aviaries, and
 * both the shop and the transfer to the zoo depend on that count. Init must run before anything
 * reads the repair state, because it fetches the repair data.
 */
#include "town/zoo/EntityAviary.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "core/runtime/Clocks.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/RepairableViewController.h"
#include "entities/shop/ComponentShop.h"
#include "gui/windows/GUIController.h"
#include "items/experience/UnlockConditionLevel.h"
#include "items/inventory/PlayerItems.h"
#include "items/tasks/TaskDatabase.h"
#include "items/tasks/Tasks.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

constinit StaticEvent<EntityAviary&, const Shared<QuestInfo>&> EntityAviary::OnGlobalQuestChanged,
    EntityAviary::OnGlobalQuestComplete;

void EntityAviary::Describe(TypeBuilder<EntityAviary>& type) {
    type.Name("EntityAviary")
        .Base<EntityYard>()
        .Field("generator", &EntityAviary::generator)
        .Field("cooldown", &EntityAviary::cooldown);
}

void EntityAviary::Init() {
    EntityYard::Init();
    // IsRepaired, SetRepaired and Deserialize use this reference without a null check, so it is
    // set before any handler is subscribed.
    repairData = GetData<ComponentRepairableData>();
    const Ref<ComponentMapObjectData> footprint = GetData<ComponentMapObjectData>();
    footprint->SetDraggable(false);
    subscriptions.Add<&EntityAviary::OnTap>(footprint->OnSelectFirst, this);
    subscriptions.Add<&EntityAviary::NoteRepaired>(ComponentRepairable::OnRepaired, this);
    subscriptions.Add<&EntityAviary::TryTakeQuest>(Clocks::OnTick, this);
}

void EntityAviary::Destroy(EntityDestruction destruction) {
    // The handlers go first, so no tick or tap reaches an aviary that the base class is taking
    // down.
    subscriptions.Clear();
    EntityYard::Destroy(destruction);
}

void EntityAviary::OnViewEnable() {
    EntityYard::OnViewEnable();
    // This comes before OpenForAnimals is subscribed. An aviary that already has animals is marked
    // as repaired without being treated as newly opened.
    if (!Units().empty()) SetRepaired(true);
    repaired.Add<&EntityAviary::OpenForAnimals>(this);
    // The check runs after the handler was added, so a repair event raised during it is heard.
    ComponentRepairable::CheckState(*this);
}

void EntityAviary::OnViewDisable() {
    repaired.Remove<&EntityAviary::OpenForAnimals>(this);
    EntityYard::OnViewDisable();
}

// Requests ------------------------------------------------------------------------------------------------------------

Ref<TaskData> EntityAviary::Generator() const { return TaskDatabase::Instance()->Get(generator); }

void EntityAviary::TryTakeQuest() {
    // During a load the animals have not joined yet, so a request made now would be sized for none.
    if (!Player()->IsLoaded() || !IsRepaired() || quest) return;
    // With the default cooldown of 300 and a startTime of 1000, the deadline is 1301.
    if ((Deadline(startTime) + (cooldown + 1)).IsRunning()) return;
    // No cooldown runs while a request is held, and a save made now stores -1.
    startTime = -1;
    const Expression::Arg arguments[] = {{"UC", static_cast<double>(Units().size())}};
    quest = Tasks::Get(Player())->AddQuest(Generator(), arguments);
    OnGlobalQuestChanged.Raise(*this, quest);
}

bool EntityAviary::TryCompleteQuest() {
    // The cooldown starts before the request is given up. Otherwise a call of TryTakeQuest while
    // the rewards are being added could take the next request too early.
    startTime = Clocks::time;
    // The request is given up before its rewards are added, because a level-up may save the profile.
    const Shared<QuestInfo> done = std::exchange(quest, nullptr);
    if (!Tasks::Get(Player())->QuestComplete(done)) return false;
    for (const Shared<QuestReward>& reward : done->Rewards) {
        if (!reward) continue;
        const auto display =
            reward->Visibility == QuestRewardVisibility::Mystery ? DisplayType::Drop : DisplayType::Normal;
        PlayerItems::Get(Player())->AddItem(*reward, ViewGameObject().Get(), ProcessMethod::NoCheck, display);
    }
    // Quest() is already null when the listeners run, which is how the bubble above the aviary
    // disappears. The finished request is passed as the argument instead.
    OnGlobalQuestComplete.Raise(*this, done);
    return true;
}

// Repair --------------------------------------------------------------------------------------------------------------

int EntityAviary::GetUnlockLevel() const {
    return ExUnlockConditionLevel::GetUnlockLevel(repairData->RepairedRequired());
}

ItemList EntityAviary::GetPrice() const {
    // Without repair data there is no price, so the list is empty.
    return RepairInfo() != nullptr ? ItemLight::AsItems(RepairInfo()->StartPrice) : ItemList();
}

void EntityAviary::SetRepaired(bool value) {
    // An unchanged value raises nothing, so UnitAdd can call this for every animal and the repair
    // event follows only a real change from broken to repaired.
    if (value == IsRepaired()) return;
    repairData->SetRepaired(value);
    if (value) ComponentRepairable::CallRepairEvent(*this);
}

bool EntityAviary::OnTap(bool isOwn) {
    // A repair view answers the same tap in the same way.
    if (!isOwn || GetViewComponentInChildren<RepairableViewModeController>()) return false;
    return repairData->HandleTap(Language::Get(EntityData().Title()));
}

void EntityAviary::NoteRepaired(EntityBase& entity) {
    // The event reports repairs of other entities too, so only this aviary's own repair is passed
    // on to its listeners.
    if (&entity == this) repaired.Raise(*this);
}

// Animals -------------------------------------------------------------------------------------------------------------

// The repair event is also raised by loads, so only an empty aviary gets an animal.
void EntityAviary::OpenForAnimals() {
    if (!Player()->IsLoaded()) return;
    if (Units().empty()) {
        const Ref<EntityBase> first = Create(UnitType(), ViewObjectWorldPosition(), {.controller = Controller()});
        // If the record doesn't create an EntityAnimal, the cast gives null and UnitAdd ignores
        // it.
        UnitAdd(dynamic_cast<EntityAnimal*>(first.Get()), true);
    }
    // The request comes after the first animal, so that its formulas get a `UC` of 1 and not 0.
    TryTakeQuest();
    // Animals that wait for a place may fit in now that this aviary is open.
    if (EntitiesTransfer::Instance()) EntitiesTransfer::Instance()->CheckTransfer();
}

void EntityAviary::UnitAdd(const Ref<EntityAnimal>& unit, bool asNewUnit) {
    if (!unit) return;
    if (std::cmp_greater(Units().size(), MaxUnits())) {
        unit->Destroy();
    } else {
        EntityYard::UnitAdd(unit, asNewUnit);
        unit->StateChange(EntityState::PRODUCE);
    }
    // This follows the adding of the animal, so a repair event raised here finds the aviary
    // occupied and OpenForAnimals doesn't create another one.
    SetRepaired(true);
}

Vec3 EntityAviary::GetPositionNear() {
    const Ref<ComponentMapObjectData> footprint = GetData<ComponentMapObjectData>();
    // The cells are searched on the first call and then kept, which relies on the aviary not being
    // draggable. If none were found, the next call searches again.
    if (availiableNodesAround.empty() && Map::IsInitialized()) {
        const Vec3 center = ViewObjectWorldPosition(), size = footprint->MapSize();
        const std::vector<Node*> covered = Map::Instance()->GetNodesInArea(Bounds{center, size});
        // The centre stays the same, so the extra 2 adds one unit at each end along z. A footprint
        // with a z size of 4 is searched over 6, and the cells it covers itself are left out
        // below.
        for (const Node* node : Map::Instance()->GetNodesInArea(Bounds{center, size + Vec3{0, 0, 2}})) {
            if (node->Tags() != Node::Tag::Path || !node->Walkable() || std::ranges::count(covered, node) > 0) continue;
            availiableNodesAround.push_back(node->WorldPosition());
        }
    }
    if (availiableNodesAround.empty()) return footprint->PreEntrancePosition();
    // The front cell moves to the back and is returned. With A, B, C the call returns A and leaves
    // B, C, A, so the next call returns B and visitors are spread over the cells.
    availiableNodesAround.push_back(availiableNodesAround.front());
    availiableNodesAround.pop_front();
    return availiableNodesAround.back();
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityAviary::Serialize() {
    const Shared<JsonObject> saved = EntityYard::Serialize();
    if (quest) saved->Set("qs", quest->Serialize());
    // Set after the base class has written its data, so this time is the value that stays under
    // the key.
    saved->Set("st", startTime);
    return saved;
}

// Without a saved request, the first tick after the load takes one.
void EntityAviary::Deserialize(const Shared<JsonObject>& saved) {
    startTime = JSONHelper::Get<int64_t>(saved, "st", -1);
    saved->Set("st", 0);  // The base class would read this key as the entity's state.
    EntityYard::Deserialize(saved);
    // The time goes back into the caller's object, so a later reader doesn't find the 0 that was
    // meant for the base class.
    saved->Set("st", startTime);
    const auto request = JSONHelper::GetRecord(saved, "qs");
    // No event is raised for a restored request. Its bubble is drawn when the load has finished.
    quest = request ? Tasks::Get(Player())->AddQuest(request) : nullptr;
    // The value is written straight to the repair data, past SetRepaired, so that a load doesn't
    // raise the repair event here.
    if (bool wasRepaired = false; JSONHelper::TryGet(saved, "r", wasRepaired)) repairData->SetRepaired(wasRepaired);
}

// EntityZooAnimal -----------------------------------------------------------------------------------------------------

namespace {

/// Returns whether there is room for one more animal of the record that satisfies `isKind`. New animals join their
/// aviary a frame after their creation, so those still outside count as well.
template<class F>
bool AviariesHaveRoom(F isKind) {
    const PlayerEntities& entities = *PlayerEntities::Current();
    ptrdiff_t room = 0;
    for (const Ref<EntityAviary>& aviary : entities.FindAll<EntityAviary>()) {
        // An aviary of another kind, or one still broken, offers no places.
        if (!aviary->UnitType() || !isKind(*aviary->UnitType()) || !aviary->IsRepaired()) continue;
        if (aviary->IsComplete()) room += aviary->MaxUnits() - std::ssize(aviary->Units());
    }
    const auto isOutside = [&](const EntityZooAnimal& animal) { return !animal.Yard() && isKind(animal.EntityData()); };
    // The comparison is strict because one more animal must fit. Two aviaries for 5 animals that
    // hold 5 and 3 have a room of 2: with one animal outside another fits, with two outside none
    // does.
    return room > std::ssize(entities.FindAll<EntityZooAnimal>(isOutside));
}

void CheckZooPurchase(const ComponentShopData::PurchaseCheck& check) {
    if (!check.record.GetBehaviour().Is(Type::Of<EntityZooAnimal>())) return;
    if (EntityZooAnimal::HasRoomFor(check.record)) return;
    // The check only ever refuses. It never sets canBuy to true, so a refusal by another handler
    // stands.
    check.canBuy = false;
    check.message = "FailNeedParent";
}

}  // namespace

void EntityZooAnimal::Describe(TypeBuilder<EntityZooAnimal>& type) {
    type.Name("EntityZooAnimal").Base<EntityAnimal>();
}

void EntityZooAnimal::SubscribeEvents() { ComponentShopData::OnCanBuy.Add<&CheckZooPurchase>(); }

bool EntityZooAnimal::HasRoomFor(const SDK::EntityData& kind) {
    // Kinds are compared by address, so `kind` must be the record itself and not a copy of it.
    return AviariesHaveRoom([&](const SDK::EntityData& each) { return &each == &kind; });
}

// A prototype doesn't know its record, so the record is recognised by its prototype.
bool EntityZooAnimal::CanAdd() const {
    if (Controller()) return HasRoomFor(EntityData());
    return AviariesHaveRoom([this](const SDK::EntityData& each) { return each.SerializedBahaviour().Get() == this; });
}

void EntityZooAnimal::Init() {
    EntityAnimal::Init();
    OnComplete.Add<&EntityZooAnimal::NoteComplete>(this);
}

void EntityZooAnimal::Deinit() {
    OnComplete.Remove<&EntityZooAnimal::NoteComplete>(this);
    EntityAnimal::Deinit();
}

void EntityZooAnimal::NoteComplete(EntityBase& building) {
    // Completions of other buildings are ignored. A complete aviary starts to count in
    // AviariesHaveRoom, so waiting animals may now have a place.
    if (Parent() == &building && EntitiesTransfer::Instance()) EntitiesTransfer::Instance()->CheckTransfer();
}

}  // namespace Tolvar::SDK
