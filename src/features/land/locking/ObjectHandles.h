#pragma once

#include "core/data/StringHashed.h"
#include "engine/events/Subscriptions.h"
#include "entities/base/EntityBase.h"
#include "land/locking/MapLocking.h"
#include "world/map/MapCollider.h"

namespace Tolvar::SDK {

/// Decides which layers of the lock grid an entity blocks.
class EntityFilter : public Counted {
public:
    static void Describe(TypeBuilder<EntityFilter>& type);

    virtual NodeFlags GetObstacleMask(const EntityBase& entity) const = 0;
};

/// Lets entities block layers by their category.
class EntityCategoryFilter final : public EntityFilter {
public:
    static void Describe(TypeBuilder<EntityCategoryFilter>& type);

    NodeFlags GetObstacleMask(const EntityBase& entity) const override;

private:
    // These block the layers Available and Visible. By default, both list the entities without a category.
    std::vector<StringHashed> obstacleCategories{StringHashed()}, visibilityCategories{StringHashed()};
};

/// Puts the entities that the scene placed on the lock grid. They can't be tapped until the reveal reaches them.
class EntityHandle final : public MapLocking::ObjectHandleOf<EntityBase> {
public:
    /// Names the flag without which an entity has no view.
    enum class VisibilityMode { KeepVisible, HideNotAvailable, HideNotVisible };

    static void Describe(TypeBuilder<EntityHandle>& type);

    const Shared<EntityFilter>& Filter() const { return filter; }
    /// Returns the layers that the entity blocks. Without a filter it blocks both.
    NodeFlags GetObstacleMask(const EntityBase& entity) const;

    void Init(Player& player) override;
    void DeInit() override { subscriptions.Clear(); }
    bool CanAdd(EntityBase& entity) const override;
    MapLocking::ObjectHandleResult OnAdd(EntityBase& entity) override;
    bool SetFlags(EntityBase& entity, NodeFlags flags, bool add) override;

private:
    static void ControlVisibility(EntityBase& entity, bool isVisible);

    Shared<EntityFilter> filter;
    bool blockDynamicObjects = true;
    VisibilityMode visibility = VisibilityMode::KeepVisible;

    Subscriptions subscriptions;
};

/// Puts static map colliders on the lock grid. They block both layers, and can't be tapped until they are reached.
class MapColliderHandle final : public MapLocking::ObjectHandleOf<MapCollider> {
public:
    static void Describe(TypeBuilder<MapColliderHandle>& type);

    void Init(Player& player) override;
    void DeInit() override;
    bool CanAdd(MapCollider& collider) const override { return !collider.IsDynamic(); }
    MapLocking::ObjectHandleResult OnAdd(MapCollider& collider) override;
    bool SetFlags(MapCollider& collider, NodeFlags flags, bool add) override;

private:
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
