#pragma once

#include "core/Core.h"
#include "engine/events/Event.h"
#include "engine/objects/Ref.h"

namespace Tolvar::SDK {

class EntityBase;
class EntityData;

/// Lets the player put something new on the map: bought, or taken back from what was put away.
class ShoppingController {
public:
    enum class Source { Shop, Storage };
    enum class Drop { Asks, Stays };

    /// May build in another way when the player has chosen the place: one yes, and the entity goes unpaid. With whether
    /// it is to be paid, and whether it stays where it is dropped.
    static StaticEvent<bool(EntityBase&, bool, bool)> OnCustomBuild;
    static StaticEvent<EntityBase&> OnCreateDraggable;

    /// It hangs at the finger, and is paid and built where the player leaves it. None when the map doesn't allow that.
    static Ref<EntityBase> CreateDraggable(const Ref<EntityData>& data, Source source, Drop drop);
};

}  // namespace Tolvar::SDK
