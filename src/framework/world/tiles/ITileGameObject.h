#pragma once

#include "core/Core.h"
#include "engine/tiles/Tile.h"

namespace Tolvar::SDK {

/// A component on the object that a tile spawns, which wants to know its cell and its tile map.
class ITileGameObject {
public:
    virtual ~ITileGameObject() = default;
    virtual void Init(Cell3 position, Tilemap& tilemap) = 0;

    /// Calls `Init` on the first such component of `object`, if there is an object and it has one.
    static void TryInit(SceneObject* object, Cell3 position, Tilemap& tilemap) {
        if (object == nullptr) return;
        if (const Ref<ITileGameObject> listener = object->Find<ITileGameObject>()) listener->Init(position, tilemap);
    }
};

}  // namespace Tolvar::SDK
