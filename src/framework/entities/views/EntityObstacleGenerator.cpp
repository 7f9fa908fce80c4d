/*
 * Decides which entities get a navigation obstacle and keeps it in step with their views.
 * `OnCreate` turns the categories and exceptions into a table by record id, which `AllowObstacle`
 * reads, so it has to run before `Load`. `Load` goes through the player's entities and then
 * follows visibility events until `Unload`. Drag events switch an obstacle off and on, and a flip
 * resizes it.
 */
#include "entities/views/EntityObstacleGenerator.h"

#include <algorithm>

#include "entities/map/MapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void EntityObstacleGenerator::Describe(TypeBuilder<EntityObstacleGenerator>& type) {
    type.Name("Tolvar.SDK.World.EntityObstacleGenerator")
        .Base<MapObstacles::IObstacleGenerator>()
        .Field("entityCategories", &EntityObstacleGenerator::entityCategories)
        .Field("entityExceptions", &EntityObstacleGenerator::entityExceptions);
}

void EntityObstacleGenerator::OnCreate() {
    const EntityDatabase& database = *EntityDatabase::Instance();
    // Ids are used directly as indices, so a highest id of 40 needs 41 slots.
    entitiesWithObstacles.assign(static_cast<size_t>(database.MaxID()) + 1, false);
    for (const StringHashed& category : entityCategories) {
        for (const Ref<EntityData>& record : database.GetByCategory(category.Hash())) {
            // A record in several categories is written more than once, with the same result, as
            // the exceptions don't depend on the category.
            entitiesWithObstacles[static_cast<size_t>(record->ID())] =
                std::ranges::find(entityExceptions, record) == entityExceptions.end();
        }
    }
    Map::OnDragStart.Add<&EntityObstacleGenerator::Lift>(this);
    Map::OnDragFinalize.Add<&EntityObstacleGenerator::PutDown>(this);
}

void EntityObstacleGenerator::Load(Player& player) {
    // An entity without a view gets no obstacle here, since `CreateObstacle` returns null for it.
    for (const Shared<EntityBase>& entity : PlayerEntities::Get(&player)->GetEntities()) UpdateObstacle(*entity, true);
    EntityBase::OnEntityVisibility.Add<&EntityObstacleGenerator::OnVisibility>(this);
}

void EntityObstacleGenerator::Unload(Player&) {
    EntityBase::OnEntityVisibility.Remove<&EntityObstacleGenerator::OnVisibility>(this);
}

void EntityObstacleGenerator::OnVisibility(EntityView& view, bool isVisible) {
    if (view.Entity()) UpdateObstacle(*view.Entity(), isVisible);
}

bool EntityObstacleGenerator::AllowObstacle(const EntityBase& entity) const {
    const auto id = static_cast<size_t>(entity.EntityData().ID());
    // An id beyond the table counts as not allowed.
    return id < entitiesWithObstacles.size() && entitiesWithObstacles[id];
}

Ref<NavObstacle> EntityObstacleGenerator::CreateObstacle(EntityBase& entity) {
    const Ref<MapObject> object = entity.ViewObject() ? entity.ViewObject()->Find<MapObject>() : nullptr;
    if (!object) return nullptr;
    // `Fit` must ask for the size with the same argument as the creation below, or a flip would
    // change what the obstacle covers.
    object->OnFlipChanged.Add<&EntityObstacleGenerator::Fit>(this);
    NavObstacle& obstacle = AddObstacle(object->GetObject(), object->GetSize(true));
    // The view may appear while its object is already being dragged, after `Lift` was due. The
    // obstacle then starts switched off, and `PutDown` enables it.
    obstacle.SetEnabled(Map::DraggedObject() != object.Get());
    return &obstacle;
}

// Dragging ------------------------------------------------------------------------------------------------------------

Ref<NavObstacle> EntityObstacleGenerator::ObstacleOf(const IMapObject& object) const {
    // Map objects without an entity view yield null, which the three handlers below ignore.
    const Ref<EntityView> view = object.GetObject().Find<EntityView>();
    return view ? GetObstacle(view->Entity()) : nullptr;
}

void EntityObstacleGenerator::Lift(IMapObject& object) {
    if (const Ref<NavObstacle> obstacle = ObstacleOf(object)) obstacle->SetEnabled(false);
}

void EntityObstacleGenerator::PutDown(IMapObject& object) {
    if (const Ref<NavObstacle> obstacle = ObstacleOf(object)) obstacle->SetEnabled(true);
}

void EntityObstacleGenerator::Fit(IMapObject& object) {
    if (const Ref<NavObstacle> obstacle = ObstacleOf(object)) Resize(*obstacle, object.GetSize(true));
}

}  // namespace Tolvar::SDK
