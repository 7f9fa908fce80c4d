#pragma once

#include "core/Core.h"
#include "engine/tiles/Tilemap.h"

/// Relates points and boxes of the world to the plane of a tile map.
namespace Tolvar::SDK::ExTilemap {

struct LayerPlane {
    Vec3 point, normal;
};

/// Returns the local axis that is normal to the grid's cells: 0 for x, 1 for y, 2 for z.
int GetLayerAxis(const TileGrid& grid);
LayerPlane GetLayerPlane(const Tilemap& tilemap);
/// Returns the point of the tile map's plane that is closest to `point`.
Vec3 GetProjectedPoint(const Tilemap& tilemap, Vec3 point);
/// Returns the cells under a box of `size` along x and z around `position`, on all layers. The cell of the box's far
/// corner is not included. Without a tile map the result is empty.
CellBox GetBoundsOnTilemap(const Ref<Tilemap>& tilemap, Vec3 position, Vec2 size);

}  // namespace Tolvar::SDK::ExTilemap
