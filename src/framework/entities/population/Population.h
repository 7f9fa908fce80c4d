#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

class EntityData;

/// The number of people who live in the town.
/// TODO(population): Placeholder; the population is always 0 and there is always room.
class Population {
public:
    static int Value() { return 0; }
    /// Returns the population including the residents that the given entity would add.
    static int ValueWith(const EntityData&) { return 0; }
    static bool HasRoomFor(const EntityData&) { return true; }
};

}  // namespace Tolvar::SDK
