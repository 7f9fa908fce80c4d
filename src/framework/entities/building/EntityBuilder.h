#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// Global construction events, for listeners such as quests, achievements and statistics.
class EntityBuilder {
public:
    /// Raised when the new entity has been created and the player starts dragging it.
    static StaticEvent<EntityBase&> OnGlobalPlaced;
    /// Raised before payment. Construction is cancelled if any listener returns false.
    static StaticEvent<bool(const EntityData&, Vec3)> OnStartBuild;
    /// Raised when the entity is paid for, but not when it is taken from storage. It is still temporary, so its shop
    /// offer is the one that was paid.
    static StaticEvent<EntityBase&> OnGlobalPurchased;
    /// Raised with true when the entity is paid for and placed. Raised with false just before it is removed because the
    /// player cancelled or didn't pay.
    static StaticEvent<EntityBase&, bool> OnGlobalConfirm;
    /// Raised when the player opens a finished building.
    static StaticEvent<EntityBase&> OnGlobalUnpack;
    /// Raised with true when construction completes, or with false when a building without construction time is
    /// cancelled.
    static StaticEvent<EntityBase&, bool> OnGlobalBuilt;
};

}  // namespace Tolvar::SDK
