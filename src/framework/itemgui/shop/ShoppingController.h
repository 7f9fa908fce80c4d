#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/objects/Ref.h"
#include "entities/building/PlacementDrag.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// Lets the player place a new entity on the map, either bought in the shop or taken from storage.
class ShoppingController {
public:
    enum class Source { Shop, Storage };
    using Drop = PlacementDrag::Drop;

    struct BuildRequest {
        EntityBase& entity;
        bool mustBePaid;
        Drop drop;
    };
    /// Raised once the player has chosen a position. A listener that returns true takes over, and the normal payment
    /// and construction are skipped; it may destroy the entity.
    static StaticEvent<bool(const BuildRequest&)> OnCustomBuild;
    static StaticEvent<EntityBase&> OnCreateDraggable;

    /// Creates an entity for the player to drag; it is paid for and built where it is dropped. Returns null if the map
    /// doesn't allow the drag.
    static Ref<EntityBase> CreateDraggable(const Ref<EntityData>& data, Source source, Drop drop);
};

}  // namespace Tolvar::SDK
