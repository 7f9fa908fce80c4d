#pragma once

#include "world/tiles/BigTileData.h"
#include "world/tiles/TileExSettings.h"

namespace Tolvar::SDK {

/// A plain tile with groups and big-tile data.
class TileEx final : public Tile, public IGroupTile, public IBigTile {
public:
    static void Describe(TypeBuilder<TileEx>& type);

    /// Whether placing or removing it refreshes the block of 5 x 5 x 5 cells around it.
    bool IsRelatedToRuleTile() const { return isRelatedToRuleTile; }
    void SetRelatedToRuleTile(bool isRelated) { isRelatedToRuleTile = isRelated; }

    void RefreshTile(Cell3 position, Tilemap& tilemap) const override;
    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;

    int GroupMask() const override { return groupMask; }
    int Offset() const override { return bigTile.Offset(); }
    CellRect Extends() const override { return bigTile.Extends(); }
    bool GetColliderType(Cell localPosition, TileCollider& type) const override {
        return bigTile.GetColliderType(localPosition, type);
    }

private:
    int groupMask = 0;
    BigTileData bigTile;
    bool isRelatedToRuleTile = false;
};

/// An invisible tile that only gives its cell a collider and groups.
class UtilityTile final : public TileBase, public IGroupTile {
public:
    static void Describe(TypeBuilder<UtilityTile>& type);

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    int GroupMask() const override { return groupMask; }

    TileCollider ColliderType = TileCollider::Grid;

private:
    int groupMask = 0;
};

/// A tile whose sprite follows from the sprite of a tile on a higher layer of the same cell.
class SpriteSyncTile final : public TileBase, public IGroupTile {
public:
    struct SwapInfo {
        static void Describe(TypeBuilder<SwapInfo>& type);

        Ref<Sprite> Source, Target;
    };

    static void Describe(TypeBuilder<SpriteSyncTile>& type);

    /// Lets the tile at `position` write its look into `data`. Returns whether there is a tile and it has a sprite.
    static bool GetReferenceData(Cell3 position, const Tilemap& tilemap, TileData& data);

    void GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const override;
    bool StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const override;
    /// The tile above may be a rule tile, whose sprite changes with its neighbours.
    int Reach() const override { return 2; }
    int GroupMask() const override { return groupMask; }

private:
    Ref<Sprite> defaultSprite;
    Ref<Template> gameObject;
    int groupMask = 0;
    std::vector<SwapInfo> swaps;
};

}  // namespace Tolvar::SDK
