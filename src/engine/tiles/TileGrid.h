#pragma once

#include "engine/tiles/Cells.h"

namespace Engine {

/// Names the local axes along which the x, y and z of cells run, in that order.
enum class CellSwizzle : uint8_t { XYZ, XZY, YXZ, YZX, ZXY, ZYX };

/// How the cells of a tile map lie in the space of its object. By default they are unit squares on the ground, and all
/// layers lie in the same plane.
struct TileGrid {
    static void Describe(TypeBuilder<TileGrid>& type);

    Vec3 cellSize{1, 1, 0};
    CellSwizzle swizzle = CellSwizzle::XZY;

    /// Converts cell coordinates, which may have fractions, to a local point.
    Vec3 CellToLocal(Vec3 cell) const;
    /// Returns the cell that holds a local point. On an axis whose cell size is 0, the coordinate is 0.
    Cell3 LocalToCell(Vec3 point) const;
};

}  // namespace Engine
