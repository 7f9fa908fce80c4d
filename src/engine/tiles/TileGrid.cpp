#include "engine/tiles/TileGrid.h"

#include "engine/math/Rounding.h"

namespace Engine {

namespace {

// For each swizzle, the local axes of a cell's x, y and z.
constexpr float Vec3::* SwizzledAxes[][3] = {{&Vec3::x, &Vec3::y, &Vec3::z}, {&Vec3::x, &Vec3::z, &Vec3::y},
                                             {&Vec3::y, &Vec3::x, &Vec3::z}, {&Vec3::y, &Vec3::z, &Vec3::x},
                                             {&Vec3::z, &Vec3::x, &Vec3::y}, {&Vec3::z, &Vec3::y, &Vec3::x}};

auto& AxesOf(CellSwizzle swizzle) { return SwizzledAxes[static_cast<size_t>(std::min(swizzle, CellSwizzle::ZYX))]; }

}  // namespace

void TileGrid::Describe(TypeBuilder<TileGrid>& type) {
    type.Field("cellSize", &TileGrid::cellSize).Field("swizzle", &TileGrid::swizzle);
}

Vec3 TileGrid::CellToLocal(Vec3 cell) const {
    const auto& axes = AxesOf(swizzle);
    Vec3 point;
    point.*axes[0] = cell.x * cellSize.x;
    point.*axes[1] = cell.y * cellSize.y;
    point.*axes[2] = cell.z * cellSize.z;
    return point;
}

Cell3 TileGrid::LocalToCell(Vec3 point) const {
    // A point on the edge between two cells belongs to the upper one, also after rounding errors in a transform.
    constexpr float Tolerance = 1e-4f;
    const auto count = [](float length, float size) {
        return size != 0 ? ToInt(std::floor(length / size + Tolerance)) : 0;
    };
    const auto& axes = AxesOf(swizzle);
    return {count(point.*axes[0], cellSize.x), count(point.*axes[1], cellSize.y), count(point.*axes[2], cellSize.z)};
}

}  // namespace Engine
