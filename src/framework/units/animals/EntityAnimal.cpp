/*
 * Ties an animal's life to its job queue and to a yard. Events from the queue become entity
 * states, which the view shows, and a claimed drop is passed on through OnCollected. An animal
 * without a yard looks for the nearest suitable one when it starts or is built, and is destroyed
 * if there is none. The same search decides whether the map lets an animal be placed.
 */
#include "units/animals/EntityAnimal.h"

#include "engine/time/Time.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "units/animals/EntityYard.h"
#include "units/walking/Unit.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void EntityAnimal::Describe(TypeBuilder<EntityAnimal>& type) {
    type.Name("EntityAnimal")
        .Base<EntityBase>()
        .Field("Mode", &EntityAnimal::mode)
        .Field("ExtraDropData", &EntityAnimal::extraDropData)
        .Field("ExtraDropChance", &EntityAnimal::extraDropChance)
        .Field("PassAllClicksToYard", &EntityAnimal::passAllClicksToYard);
}

void EntityAnimal::Init() {
    EntityBase::Init();
    jobs = GetData<ComponentJobQueueData>();
    jobs->OnProduceBegin.Add<&EntityAnimal::NoteBegin>(this);
    jobs->OnProduceFinish.Add<&EntityAnimal::NoteFinish>(this);
    jobs->OnDropClaimed.Add<&EntityAnimal::NoteClaimed>(this);
    mapObjectData = GetData<ComponentMapObjectData>();
    mapObjectData->IsDynamic = true;
}

void EntityAnimal::Deinit() {
    // The yard holds a reference to the animal and handlers on its events, and UnitRemove releases
    // both.
    if (yard) yard->UnitRemove(*this);
}

void EntityAnimal::NoteClaimed() {
    // The extra drop is given before OnCollected tells the yard and the view about the claim.
    ExtraDrop{mode, extraDropData, extraDropChance}.Give(*this);
    OnCollected.Raise();
}

// The yard ------------------------------------------------------------------------------------------------------------

Ref<EntityBase> EntityAnimal::Home() const { return yard; }

void EntityAnimal::SetYard(const Ref<EntityYard>& newYard) {
    yard = newYard;
    // The state itself stays the same. Announcing it makes the view look up its parent again, so
    // the parent must be set before this call.
    StateChange(CurrentEntityState());
}

void EntityAnimal::OnBuild() {
    isNewEntity = true;
    CheckYard();
}

void EntityAnimal::CheckYard() {
    if (yard || !IsComplete()) return;
    const Ref<EntityYard> found = FindYard();
    // A finished animal can't exist without a yard.
    if (!found) return Destroy();
    // The flag is cleared as it is read, so the camera shows an animal as new once at most.
    found->UnitAdd(this, std::exchange(isNewEntity, false));
}

Ref<EntityYard> EntityAnimal::FindYard() const { return FindYard(EntityData(), ViewObjectWorldPosition()); }

Ref<EntityYard> EntityAnimal::FindYard(const SDK::EntityData& kind, Vec3 position) {
    const std::vector<Ref<EntityYard>> yards = PlayerEntities::Current()->FindAll<EntityYard>(
        [&](const EntityYard& each) { return each.UnitType().Get() == &kind && each.IsComplete() && each.HasRoom(); });
    if (yards.empty()) return nullptr;
    // Squared lengths give the same order as lengths: yards 3 and 4 units away compare as 9 and
    // 16. If two are equally near, the first one found wins.
    return std::ranges::min(yards, {}, [&](const Ref<EntityYard>& each) {
        return (each->ViewObjectWorldPosition() - position).SquaredLength();
    });
}

void EntityAnimal::SubscribeEvents() { Map::IsNodeAvailable.Add<&EntityAnimal::IsNodeAvailable>(); }

// The map asks for every cell, but the answer is the same for all of them.
bool EntityAnimal::IsNodeAvailable(const IMapObject& object, const Node&) {
    static constinit Ref<const MapObject> checked;
    static constinit uint64_t checkedFrame = 0;
    static constinit bool isAvailable = true;

    const auto* placed = dynamic_cast<const MapObject*>(&object);
    if (placed == nullptr || !placed->Data()) return true;
    // If an object covers nine cells, the first call searches the yards and the other eight reuse
    // its answer. The next frame searches again, because the object may have moved or a yard may
    // have filled up.
    if (checked.Get() == placed && checkedFrame == Time::FrameNumber()) return isAvailable;
    checked = placed;
    checkedFrame = Time::FrameNumber();
    const EntityBase& entity = *placed->Data()->Entity();
    // An animal that already has a home is merely being moved, so it needs no yard with room.
    const bool needsYard = entity.EntityData().GetBehaviour().Is(Type::Of<EntityAnimal>()) && !entity.Home();
    isAvailable = !needsYard || FindYard(entity.EntityData(), placed->GetObject().Position());
    return isAvailable;
}

// The view ------------------------------------------------------------------------------------------------------------

Ref<SceneObject> EntityAnimal::ViewObjectInstantiate(const SDK::EntityData& shown) {
    const Ref<SceneObject> object = EntityBase::ViewObjectInstantiate(shown);
    if (!object) return nullptr;
    object->SetLocalRotation({});
    // AnimalViewController::Init gives up without a Unit, so a view that lacks one gets it here.
    object->FindOrAdd<Unit>();
    return object;
}

void EntityAnimal::OnViewEnable() { GameCamera::ClickTransfer.Add<&EntityAnimal::PassToYard>(this); }
void EntityAnimal::OnViewDisable() { GameCamera::ClickTransfer.Remove<&EntityAnimal::PassToYard>(this); }

void EntityAnimal::PassToYard(Ref<SceneObject>& target, bool isLongPress) {
    // The event concerns any clicked object, hence the comparison with this animal's view. If
    // passAllClicksToYard is false, a short tap keeps the animal as its target and a long press
    // still goes to the yard.
    if ((isLongPress || passAllClicksToYard) && yard && target == ViewGameObject()) target = yard->ViewGameObject();
}

}  // namespace Tolvar::SDK
