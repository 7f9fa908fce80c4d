#pragma once

#include <cstdint>

namespace Tolvar::SDK {

/// What an entity does. Saves hold the numbers.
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
