/*
 * Projects world points along the normal onto the plane of a tile map, and turns a box on the
 * ground into a range of cells.
 */
#include "world/tiles/ExTilemap.h"

namespace Tolvar::SDK::ExTilemap {

int GetLayerAxis(const TileGrid& grid) {
    using enum CellSwizzle;
    // The last letter of the swizzle decides: XZY ends in Y and gives 1.
    if (grid.swizzle == XYZ || grid.swizzle == YXZ) return 2;
    return grid.swizzle == XZY || grid.swizzle == ZXY ? 1 : 0;
}

LayerPlane GetLayerPlane(const Tilemap& tilemap) {
    constexpr Vec3 Axes[] = {Right, Up, Forward};
    const SceneObject& object = tilemap.GetObject();
    return {object.Position(), object.Rotation() * Axes[GetLayerAxis(tilemap.LayoutGrid())]};
}

Vec3 GetProjectedPoint(const Tilemap& tilemap, Vec3 point) {
    const LayerPlane plane = GetLayerPlane(tilemap);
    // Takes away the signed distance along the normal, which must have length 1. With normal (0,
    // 1, 0) through the origin, (3, 5, 2) becomes (3, 0, 2).
    return point - plane.normal * Dot(point - plane.point, plane.normal);
}

CellBox GetBoundsOnTilemap(const Ref<Tilemap>& tilemap, Vec3 position, Vec2 size) {
    if (!tilemap) return {};
    const Vec3 half{size.x / 2, 0, size.y / 2};
    const Cell3 first = tilemap->WorldToCell(GetProjectedPoint(*tilemap, position - half));
    const Cell3 end = tilemap->WorldToCell(GetProjectedPoint(*tilemap, position + half));
    const CellBox& all = tilemap->CellBounds();
    // Two corners in the same cell give a size of 0 along x and y.
    return {{first.x, first.y, all.position.z}, {end.x - first.x, end.y - first.y, all.size.z}};
}

}  // namespace Tolvar::SDK::ExTilemap
