/*
 * Ties entities and map colliders to the lock grid: a handle reports the area an object covers and
 * the layers it blocks, then turns the flags it is given back into tap and view state. Both Init
 * methods subscribe to events before they add the objects that already exist, so later arrivals
 * and removals reach the grid too. For entities, an optional filter chooses the layers, while
 * colliders block both. Opening and closing are asymmetric in SetFlags, which depends on its `add`
 * argument.
 */
#include "land/locking/ObjectHandles.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// A named function, so that ControlVisibility can remove exactly the handler it added by giving
// the same address.
bool ForceHidden(EntityBase&) { return false; }

}  // namespace

// Filters -------------------------------------------------------------------------------------------------------------

void EntityFilter::Describe(TypeBuilder<EntityFilter>& type) { type.Name("Tolvar.SDK.World.Locking.EntityFilter"); }

void EntityCategoryFilter::Describe(TypeBuilder<EntityCategoryFilter>& type) {
    type.Name("Tolvar.SDK.World.Locking.EntityCategoryFilter")
        .Base<EntityFilter>()
        .Field("ObstacleCategories", &EntityCategoryFilter::obstacleCategories)
        .Field("VisibilityCategories", &EntityCategoryFilter::visibilityCategories);
}

NodeFlags EntityCategoryFilter::GetObstacleMask(const EntityBase& entity) const {
    // An entity listed only in visibilityCategories gives None | Visible = 2 and blocks that layer
    // alone. One in neither list gives 0 and blocks nothing.
    const auto ifListed = [&](const std::vector<StringHashed>& categories, NodeFlags layer) {
        const bool isListed = std::ranges::count(categories, entity.EntityData().Category(), &StringHashed::Hash) > 0;
        return isListed ? layer : NodeFlags::None;
    };
    return ifListed(obstacleCategories, NodeFlags::Available) | ifListed(visibilityCategories, NodeFlags::Visible);
}

// Entities ------------------------------------------------------------------------------------------------------------

void EntityHandle::Describe(TypeBuilder<EntityHandle>& type) {
    type.Name("Tolvar.SDK.World.Locking.EntityHandle")
        .Base<MapLocking::ObjectHandle>()
        .Field("filter", &EntityHandle::filter)
        .Field("blockDynamicObjects", &EntityHandle::blockDynamicObjects)
        .Field("visibility", &EntityHandle::visibility);
}

void EntityHandle::Init(Player& player) {
    subscriptions.Add(EntityBase::OnEntityCreate, this, [this](EntityBase& entity) { AddToRevealed(entity); });
    // Clearing the registry precedes a load, which rebuilds the grid. It must not reveal anything.
    subscriptions.Add(EntityBase::OnEntityDestroy, this, [this](EntityBase& entity, bool isClearing) {
        if (!isClearing) Remove(entity);
    });
    // Walks a copy of the list, so the loop stays valid even if adding an entity changes the
    // registry.
    for (const Shared<EntityBase>& entity : std::vector(PlayerEntities::Get(&player)->GetEntities())) Add(*entity);
}

// OnAdd dereferences the map object data without a check, so entities that lack it have to be
// refused here.
bool EntityHandle::CanAdd(EntityBase& entity) const {
    const auto data = entity.GetData<ComponentMapObjectData>();
    return data && entity.IsDefault() && (blockDynamicObjects || !data->IsDynamic);
}

NodeFlags EntityHandle::GetObstacleMask(const EntityBase& entity) const {
    return filter ? filter->GetObstacleMask(entity) : NodeFlags::All;
}

MapLocking::ObjectHandleResult EntityHandle::OnAdd(EntityBase& entity) {
    const auto data = entity.GetData<ComponentMapObjectData>();
    return {Map::GetBoundingBox(entity.Position(), data->Size(), data->IsFlipped()), GetObstacleMask(entity)};
}

// With `add` set, flags can open an entity but not close it: a missing flag leaves its tap or view
// state as it was. Without `add`, a missing flag closes it. Flags of Visible (2) therefore leave
// tapping alone when added, and block it otherwise. False is returned only when the entity has no
// map object data.
bool EntityHandle::SetFlags(EntityBase& entity, NodeFlags flags, bool add) {
    const auto data = entity.GetData<ComponentMapObjectData>();
    if (!data) return false;
    if (HasAll(flags, NodeFlags::Available)) {
        data->IsClickableReset(Owner());
    } else if (!add) {
        data->IsClickableSet(Owner(), false, 255);
    }
    if (visibility == VisibilityMode::KeepVisible) return true;
    // For flags of Visible (2), HideNotAvailable hides the entity and HideNotVisible shows it.
    const bool isVisible =
        HasAll(flags, visibility == VisibilityMode::HideNotAvailable ? NodeFlags::Available : NodeFlags::Visible);
    if (isVisible || !add) ControlVisibility(entity, isVisible);
    return true;
}

void EntityHandle::ControlVisibility(EntityBase& entity, bool isVisible) {
    // Removing the handler first keeps repeated hides from stacking it, and is also what lifts an
    // earlier hide.
    entity.OnThisVisibilityConfirm.Remove<&ForceHidden>();
    if (!isVisible) {
        entity.OnThisVisibilityConfirm.Add<&ForceHidden>();
        // A view that exists already is left alone below, so showing an entity twice doesn't
        // register it twice.
        entity.ViewObjectDestroy();
    } else if (!entity.IsDestroyed() && !entity.ViewObject()) {
        entity.Controller()->RegisterShow(entity);
    }
}

// Colliders -----------------------------------------------------------------------------------------------------------

void MapColliderHandle::Describe(TypeBuilder<MapColliderHandle>& type) {
    type.Name("Tolvar.SDK.World.Locking.MapColliderHandle").Base<MapLocking::ObjectHandle>();
}

void MapColliderHandle::Init(Player&) {
    subscriptions.Add(MapCollider::OnEnabled, this, [this](MapCollider& collider) { AddToRevealed(collider); });
    subscriptions.Add(MapCollider::OnDisabled, this, [this](MapCollider& collider) { Remove(collider); });
    for (const Ref<MapCollider>& collider : std::vector(MapCollider::Active())) Add(*collider);
}

// Besides unsubscribing, this takes the active colliders off the grid. The subscriptions go first,
// so the handle no longer reacts to events while it does so. The null check covers colliders that
// vanish while the copied list is walked.
void MapColliderHandle::DeInit() {
    subscriptions.Clear();
    for (const Ref<MapCollider>& collider : std::vector(MapCollider::Active())) {
        if (collider) Remove(*collider);
    }
}

MapLocking::ObjectHandleResult MapColliderHandle::OnAdd(MapCollider& collider) {
    return {{collider.Position(), collider.Size()}, NodeFlags::All};
}

// Follows the same rule as entities: `add` can make a collider tappable, but not take that away.
// Visible alone is not enough.
bool MapColliderHandle::SetFlags(MapCollider& collider, NodeFlags flags, bool add) {
    const bool isAvailable = HasAll(flags, NodeFlags::Available);
    if (isAvailable || !add) collider.SetIsClickable(isAvailable);
    return true;
}

}  // namespace Tolvar::SDK
