/*
 * Describes the stored fields of a big tile and finds the collider of one of its cells.
 */
#include "world/tiles/BigTileData.h"

namespace Tolvar::SDK {

void BigTileData::Describe(TypeBuilder<BigTileData>& type) {
    type.Field("extends", &BigTileData::extends)
        .Field("offset", &BigTileData::offset)
        .Field("colliderTypes", &BigTileData::colliderTypes);
}

bool BigTileData::GetColliderType(Cell localPosition, TileCollider& type) const {
    type = TileCollider::None;
    // Stays 0 for a list with one entry, which then answers for every position, even outside the
    // extent.
    size_t index = 0;
    if (UseExtendedGrid(colliderTypes)) {
        if (!CellRect{0, 0, extends.width, extends.height}.Contains(localPosition)) return false;
        // In an extent 3 wide, cell (1, 2) has index 1 + 2 * 3 = 7.
        index = static_cast<size_t>(localPosition.x + localPosition.y * extends.width);
    }
    if (index >= colliderTypes.size()) return false;
    type = colliderTypes[index];
    return true;
}

}  // namespace Tolvar::SDK
