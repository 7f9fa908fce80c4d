/*
 * Repairs a player's entities by clearing an area or by applying packs, which select entities and
 * hand them to a reactor one by one. Resets of position and state take effect as soon as their
 * pack is applied. Repositioning needs the occupied cells of the map, so its packs are queued
 * until PlayerEntities raises OnLoaded, then handled together after the entities have received
 * their views.
 */
#include "entities/migrations/EntityReactors.h"

#include <algorithm>

#include "core/extensions/ExCollider.h"
#include "engine/physics/Shape.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/registry/PlayerEntities.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void VCFreeArea::Describe(TypeBuilder<VCFreeArea>& type) {
    type.Base<VCReactor>()
        .Field("Collider", &VCFreeArea::collider)
        .Field("EntitiesToIgnore", &VCFreeArea::entitiesToIgnore)
        .Field("CategoriesToDestroy", &VCFreeArea::categoriesToDestroy);
}

bool VCFreeArea::IsInside(Vec3 position) const {
    // The box follows the object's position and the collider's centre offset; the object's
    // rotation and scale are not taken into account.
    return collider && ExCollider::IsInside(position, {GetObject().Position() + collider->Center(), collider->Size()});
}

void VCFreeArea::OnVersionChanged(Player& player) {
    PlayerEntities& registry = *PlayerEntities::Get(&player);
    const auto isInTheWay = [this](const EntityBase& entity) {
        return std::ranges::count(entitiesToIgnore, entity.ID()) == 0 && IsInside(entity.ViewObjectWorldPosition());
    };
    for (const Ref<EntityBase>& entity : registry.FindAll(isInTheWay)) {
        // The list was collected before the loop, so an entity may be gone by the time its turn
        // comes.
        if (!entity || entity->IsDestroyed()) continue;
        if (std::ranges::count(categoriesToDestroy, entity->EntityData().Category(), &StringHashed::Hash) > 0) {
            entity->Destroy();
        } else {
            registry.AddEntityInStorage(*entity);
        }
    }
}

// Packs ---------------------------------------------------------------------------------------------------------------

void VCEntityPack::Describe(TypeBuilder<VCEntityPack>& type) {
    type.Base<VCPackBase>()
        .Field("mode", &VCEntityPack::mode)
        .Field("Categories", &VCEntityPack::Categories)
        .Field("Entities", &VCEntityPack::Entities);
}

std::vector<Ref<EntityBase>> VCEntityPack::ByRecord(Player& player) const {
    std::vector<Ref<EntityBase>> found;
    for (const Ref<EntityData>& record : Entities) {
        // Empty record slots are skipped. A record listed twice yields its entities twice.
        if (record) std::ranges::copy(PlayerEntities::Get(&player)->GetEntities(*record), std::back_inserter(found));
    }
    return found;
}

std::vector<Ref<EntityBase>> VCEntityPack::ByCategory(Player& player) const {
    std::vector<Ref<EntityBase>> found;
    for (const StringHashed& category : Categories) {
        std::ranges::copy(PlayerEntities::Get(&player)->GetEntities(category.Hash()), std::back_inserter(found));
    }
    return found;
}

void VCStatePack::Describe(TypeBuilder<VCStatePack>& type) {
    type.Base<VCEntityPack>()
        .Field("minLevel", &VCStatePack::minLevel)
        .Field("stateFrom", &VCStatePack::stateFrom)
        .Field("stateTo", &VCStatePack::stateTo);
}

// Reactors with packs -------------------------------------------------------------------------------------------------

void VCResetEntities::ResetEnt(EntityBase& entity) {
    // Other entities have no designed position, so they stay where they are, as do placed ones
    // without a cached default.
    const EntityDefaultCache* designed =
        entity.IsDefault() ? PlayerEntities::GetDefaults(entity.GetEntityID()) : nullptr;
    if (designed != nullptr) entity.SetViewObjectPosition(designed->Position);
}

void VCResetEntities::ApplyPack(Player& player, const VCEntityPack& pack) {
    for (const Ref<EntityBase>& entity : pack.Select(player)) ResetEnt(*entity);
}

void VCResetStates::ApplyPack(Player& player, const VCStatePack& pack) {
    // A player exactly at `minLevel` qualifies. Entities in a state other than `stateFrom` are
    // left alone.
    if (player.Level() < pack.minLevel) return;
    for (const Ref<EntityBase>& entity : pack.Select(player)) {
        if (entity && entity->CurrentEntityState() == pack.stateFrom) entity->StateChange(pack.stateTo);
    }
}

void VCRepositionEntities::ApplyPack(Player& player, const VCEntityPack& pack) {
    currentPlayer = &player;
    pendingPacks.push_back(pack);
    // Subscribes with the first pack only, so that several packs lead to a single call of
    // OnEntitiesLoaded.
    if (pendingPacks.size() == 1) PlayerEntities::OnLoaded.Add<&VCRepositionEntities::OnEntitiesLoaded>(this);
}

void VCRepositionEntities::OnEntitiesLoaded() {
    PlayerEntities::OnLoaded.Remove<&VCRepositionEntities::OnEntitiesLoaded>(this);
    // Emptied even if the player is gone, since ApplyPack subscribes again only when the queue
    // grows from zero to one.
    const std::vector<VCEntityPack> due = std::exchange(pendingPacks, {});
    if (!currentPlayer) return;
    // An entity occupies its cells only while it has a view.
    for (const Ref<EntityBase>& entity : PlayerEntities::Get(currentPlayer)->FindAll<EntityBase>()) {
        // All entities must occupy their cells before the first one is moved, or places of
        // entities without a view would look free.
        entity->ViewObjectCreate();
        if (const auto object = entity->GetViewComponentInChildren<MapObject>()) object->ApplyToMap();
    }
    for (const VCEntityPack& pack : due) {
        for (const Ref<EntityBase>& entity : pack.ByCategory(*currentPlayer)) Reposition(*entity);
        for (const Ref<EntityBase>& entity : pack.ByRecord(*currentPlayer)) Reposition(*entity);
    }
}

void VCRepositionEntities::Reposition(EntityBase& entity) {
    constexpr int SearchRings = 50;
    const auto place = entity.GetData<ComponentMapObjectData>();
    if (!entity.IsDefault() || !place || !place->IsClickable() || !place->GetMapObject()) return;
    MapObject& object = *place->GetMapObject();
    Vec3 position = entity.ViewObjectWorldPosition();
    // An entity stays put if its place is free, and also if the search finds nothing within 50
    // rings. Otherwise `position` now holds the place found.
    if (Map::CheckFreeSpace(object, position) || !Map::FindFreeSpace(object, position, position, SearchRings)) return;
    entity.SetViewObjectWorldPosition(position);
    // Occupies the new cells, so that entities handled later do not get the same place.
    object.ApplyToMap();
}

}  // namespace Tolvar::SDK
