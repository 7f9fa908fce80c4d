#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// Tells how building goes on, whoever builds: quests, achievements and statistics listen here.
class EntityBuilder {
public:
    /// It hangs at the player's finger now.
    static StaticEvent<EntityBase&> OnGlobalPlaced;
    /// Asked before anything is paid: one no, and nothing is built.
    static StaticEvent<bool(const EntityData&, Vec3)> OnStartBuild;
    /// It is paid and stands where it stays; or it is about to vanish, since the player didn't pay or changed his mind.
    static StaticEvent<EntityBase&, bool> OnGlobalConfirm;
    /// The player opens what is ready.
    static StaticEvent<EntityBase&> OnGlobalUnpack;
    /// It is built. False: it never will be, and would have been at once.
    static StaticEvent<EntityBase&, bool> OnGlobalBuilt;
};

}  // namespace Tolvar::SDK
