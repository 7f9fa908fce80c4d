#pragma once

#include <cstdint>

namespace Tolvar::SDK {

/// An entity's current activity. The numeric values are saved, so they must not change.
enum class EntityState : uint8_t {
    NONE,
    BUILD,
    UPGRADE,
    IDLE,
    PRODUCE,
    MOVE,
    ATTACK,
    BROKEN,
    STATIC,
    AWAY,
    QUEST,
    MOVE_IN,
    MOVE_OUT,
    MOVE_OUT_SAD
};

}  // namespace Tolvar::SDK
