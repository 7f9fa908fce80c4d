/*
 * Keeps the list of animals in a yard and sums up their job queues as the state of the whole yard.
 * UnitAdd is the single way in, for first animals, bought ones and loaded ones alike; it
 * subscribes to the animal's events, and UnitRemove undoes that. Those events are raised again as
 * static events of the yard. Animal views are created, placed and destroyed along with the yard's
 * view, and the save holds only the animals' IDs.
 */
#include "units/animals/EntityYard.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "core/runtime/Effects.h"
#include "engine/chance/Random.h"
#include "engine/drawing/SortGroup.h"
#include "engine/log/Log.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "units/animals/EntityAnimal.h"
#include "units/walking/UnitPathPosition.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

// Constant initialization makes these events usable before any dynamic initializer runs, in
// whichever file it stands.
constinit StaticEvent<EntityYard&> EntityYard::OnReady, EntityYard::OnAnyReady, EntityYard::OnCollect,
    EntityYard::OnIdle, EntityYard::OnStart;

void EntityYard::Describe(TypeBuilder<EntityYard>& type) {
    type.Name("EntityYard")
        .Base<EntityBase>()
        .Field("unitType", &EntityYard::unitType)
        .Field("minUnits", &EntityYard::minUnits)
        .Field("maxUnits", &EntityYard::maxUnits);
}

void EntityYard::Init() {
    EntityBase::Init();
    if (!unitType) Log::Error("EntityYard don't specify a Unit Type");
    map = GetData<ComponentMapObjectData>();
}

// A yard that is still being placed or built has no animals. They would be saved even if the player didn't buy it.
void EntityYard::Start() {
    if (IsComplete()) AddFirstUnits();
}

void EntityYard::AddFirstUnits() {
    if (!unitType) return;
    // Counting starts from the animals already present, so calling this from both Start and
    // OnBuild doesn't add them twice. With one animal, minUnits 3 and maxUnits 2, the limit is 2
    // and one animal is created.
    for (auto count = std::ssize(units); count < std::min(minUnits, maxUnits); ++count) {
        Controller()->RemoveEntityFromStorage(*unitType);
        const Ref<EntityBase> unit = Create(unitType, ViewObjectWorldPosition(), {.controller = Controller()});
        // If the entity isn't an EntityAnimal the cast gives null, which UnitAdd ignores.
        UnitAdd(dynamic_cast<EntityAnimal*>(unit.Get()), true);
    }
}

void EntityYard::Destroy(EntityDestruction destruction) {
    // Loops over a copy, because EntityAnimal::Deinit erases the animal from units.
    for (const Ref<EntityAnimal>& unit : std::vector(units)) unit->Destroy(destruction);
    EntityBase::Destroy(destruction);
}

// The animals ---------------------------------------------------------------------------------------------------------

bool EntityYard::UnitExist(const EntityAnimal& unit) const {
    return std::ranges::find(units, &unit, &Ref<EntityAnimal>::Get) != units.end();
}

void EntityYard::UnitAdd(const Ref<EntityAnimal>& unit, bool asNewUnit) {
    if (!unit || UnitExist(*unit) || !HasRoom()) return;
    // Leaving the old yard first ensures that only one yard lists the animal and listens to it.
    if (unit->Yard()) unit->Yard()->UnitRemove(*unit);

    units.push_back(unit);
    // The parent must be set before SetYard, which announces the state: the animal's view reads
    // the parent at that moment.
    unit->SetParent(this);
    unit->SetYard(this);
    // The view has to exist before it can be given a position.
    unit->ViewObjectCreate();
    const Vec3 spot = GetYardPosition(unit);
    unit->SetViewObjectWorldPosition(spot);

    unit->Jobs()->OnProduceEnqueue.Add<&EntityYard::NoteEnqueue>(this);
    unit->Jobs()->OnProduceFinish.Add<&EntityYard::NoteFinish>(this);
    unit->OnCollected.Add<&EntityYard::NoteCollected>(this);
    // Animals that arrive while the player is still loading don't move the camera.
    if (asNewUnit && Player()->IsLoaded()) ShowArrival(spot);
}

void EntityYard::UnitRemove(EntityAnimal& unit) {
    unit.Jobs()->OnProduceEnqueue.Remove<&EntityYard::NoteEnqueue>(this);
    unit.Jobs()->OnProduceFinish.Remove<&EntityYard::NoteFinish>(this);
    unit.OnCollected.Remove<&EntityYard::NoteCollected>(this);
    std::erase(units, Ref(&unit));
}

void EntityYard::ShowArrival(Vec3 spot) {
    const Ref<GameCamera>& camera = GameCamera::Instance();
    // A restriction on Move alone is tolerated here, while any other one cancels the whole
    // presentation.
    if (!camera || GameCamera::GetRestrictions() - Restrictions::Move != Restrictions::None) return;
    camera->Show(ViewObjectWorldPosition());
    // The puff waits until the camera has arrived. The spot is captured by value because this call
    // has returned by then.
    GameCamera::OnCameraReach.Add(this, [spot] { Effects::PlayPuff(spot); });
}

Vec2 EntityYard::YardSize() const { return {map->MapSize().x, map->MapSize().z}; }

Shared<UnitPath> EntityYard::GetPath() const {
    const Ref<UnitPathMono> holder = GetViewComponentInChildren<UnitPathMono>();
    return holder ? holder->Path : nullptr;
}

Vec3 EntityYard::GetYardPosition(const Ref<EntityAnimal>& except) const {
    constexpr int Tries = 5;
    // The second value is compared with a squared distance, so animals should be about 0.89 units
    // apart.
    constexpr float UsedShare = 0.8f, LeastSquaredDistance = 0.8f;

    const Shared<UnitPath> path = GetPath();
    if (!path || path->Nodes().empty()) {
        // Without a path the spot comes from a box with 80 percent of the yard's extents: a yard
        // of 10 by 5 gives 8 by 4.
        const Vec2 size = YardSize() * UsedShare;
        return Random::Shared().InBox({ViewObjectWorldPosition(), {size.x, 0, size.y}});
    }
    Vec3 point;
    const auto isInTheWay = [&](const Ref<EntityAnimal>& unit) {
        // The animal being placed is already in units, and its own old position must not count
        // against the new one.
        return unit != except && (unit->ViewObjectWorldPosition() - point).SquaredLength() < LeastSquaredDistance;
    };
    // If all five points are too close to another animal, the last one is used anyway, so a
    // crowded yard can't loop forever.
    for (int i = 0; i < Tries; ++i) {
        point = path->GetRandom()->GetRandomPoint();
        if (std::ranges::none_of(units, isInTheWay)) break;
    }
    return point;
}

void EntityYard::OnViewEnable() {
    for (const Ref<EntityAnimal>& unit : units) unit->ViewObjectCreate();
    // Needs a loop of its own: GetYardPosition measures the distance to the views of all other
    // animals, so these must exist first.
    for (const Ref<EntityAnimal>& unit : units) unit->SetViewObjectWorldPosition(GetYardPosition(unit));
    if (ViewObject()) ViewObject()->ChildNode().FindOrAdd<SortGroup>();
}

// The animals' views are children of the yard's view and can't outlive it.
void EntityYard::OnViewDisable() {
    for (const Ref<EntityAnimal>& unit : units) unit->ViewObjectDestroy();
}

// Production ----------------------------------------------------------------------------------------------------------

std::vector<Ref<ComponentJobQueueData>> EntityYard::Jobs() const {
    std::vector<Ref<ComponentJobQueueData>> queues;
    for (const Ref<EntityAnimal>& unit : units) queues.push_back(unit->Jobs());
    return queues;
}

bool EntityYard::IsReady() const {
    return std::ranges::all_of(units, [](const auto& unit) { return unit->Jobs()->GotDrop(); });
}

bool EntityYard::IsAnyReady() const {
    return std::ranges::any_of(units, [](const auto& unit) { return unit->Jobs()->GotDrop(); });
}

bool EntityYard::IsWorking() const {
    // An unclaimed drop counts as work. With one animal holding a drop and another idle, the yard
    // is working but not ready.
    return IsAnyReady() || std::ranges::any_of(units, [](const auto& unit) { return unit->Jobs()->GotJob(); });
}

void EntityYard::NoteFinish() {
    if (IsReady()) OnReady.Raise(*this);
    OnAnyReady.Raise(*this);
}

void EntityYard::NoteCollected() {
    OnCollect.Raise(*this);
    // A yard with animals that is ready is also working, so the second test matters only for an
    // empty yard, which never becomes idle.
    if (!IsWorking() && !IsReady()) OnIdle.Raise(*this);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> EntityYard::Serialize() {
    const Shared<JsonObject> saved = EntityBase::Serialize();
    const auto ids = MakeShared<JsonArray>();
    for (const Ref<EntityAnimal>& unit : units) {
        // UnitRemove leaves the animal's yard pointer alone, so this test checks that both sides
        // agree before the ID is saved.
        if (unit->Yard() == this) ids->push_back(unit->ID());
    }
    saved->Set("un", ids);
    return saved;
}

void EntityYard::AfterDeserialize(const Shared<JsonObject>& saved) {
    EntityBase::AfterDeserialize(saved);
    for (const uint16_t unitId : JSONHelper::FromJsonArray<uint16_t>(JSONHelper::GetList(saved, "un"))) {
        // The usual limits of UnitAdd apply to loaded animals too: if four were saved and maxUnits
        // is now 3, the fourth is not added.
        UnitAdd(dynamic_cast<EntityAnimal*>(Controller()->GetEntityByID(EntityID(unitId)).Get()), false);
    }
}

}  // namespace Tolvar::SDK
