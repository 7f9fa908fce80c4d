#pragma once

#include "core/Core.h"

namespace Tolvar::SDK {

class EntityData;

/// How many people live in the town. Nobody has moved in yet, so there is room for all.
class Population {
public:
    static int Value() { return 0; }
    /// Together with those that this one would bring.
    static int ValueWith(const EntityData&) { return 0; }
    static bool HasRoomFor(const EntityData&) { return true; }
};

}  // namespace Tolvar::SDK
