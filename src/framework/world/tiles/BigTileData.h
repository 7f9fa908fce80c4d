#pragma once

#include "core/Core.h"
#include "engine/tiles/Tile.h"

namespace Tolvar::SDK {

/// A tile that may cover a rectangle of cells, each with a collider of its own.
class IBigTile {
public:
    virtual ~IBigTile() = default;

    virtual int Offset() const = 0;
    /// The covered cells, relative to the tile's own cell.
    virtual CellRect Extends() const = 0;
    /// Looks up the collider of a cell, counted from the lowest corner of `Extends`. Returns false if it has none.
    virtual bool GetColliderType(Cell localPosition, TileCollider& type) const = 0;

    bool IsBig() const {
        const CellRect area = Extends();
        return area.width > 0 && area.height > 0 && (area.width > 1 || area.height > 1);
    }
};

/// The size and the colliders of a big tile, as the tile stores them.
class BigTileData final : public IBigTile {
public:
    static void Describe(TypeBuilder<BigTileData>& type);

    BigTileData() = default;
    BigTileData(CellRect newExtends, int newOffset, TileCollider type)
        : BigTileData(newExtends, newOffset, std::vector{type}) {}
    BigTileData(CellRect newExtends, int newOffset, std::vector<TileCollider> types)
        : extends(newExtends), offset(newOffset), colliderTypes(std::move(types)) {}

    /// Returns whether the list has an entry for each covered cell, and not one for all of them.
    static bool UseExtendedGrid(const std::vector<TileCollider>& types) { return types.size() > 1; }
    static Cell GetColliderGridSize(Cell size, const std::vector<TileCollider>& types) {
        return UseExtendedGrid(types) && size.x > 0 && size.y > 0 ? size : Cell{1, 1};
    }

    int Offset() const override { return offset; }
    CellRect Extends() const override { return extends; }
    bool GetColliderType(Cell localPosition, TileCollider& type) const override;
    TileCollider ColliderType() const { return colliderTypes.empty() ? TileCollider::None : colliderTypes[0]; }

private:
    CellRect extends;
    int offset = 0;
    std::vector<TileCollider> colliderTypes{TileCollider::Grid};
};

}  // namespace Tolvar::SDK
