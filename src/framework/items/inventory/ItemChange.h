#pragma once

#include "core/Core.h"
#include "engine/objects/Ref.h"
#include "items/inventory/DisplayType.h"

namespace Engine {
class SceneObject;
}

namespace Tolvar::SDK {

class Player;

/// One change of a player's inventory, as the item events report it.
struct ItemChange {
    Player& player;
    int id;
    /// Positive if items were added, negative if they were removed.
    double count;
    /// The scene object that the items came from or went to, if any.
    Ref<SceneObject> object;
    DisplayType display;
    /// Whether the player gets this item for the first time.
    bool isFirst;
};

}  // namespace Tolvar::SDK
