/*
 * Supplies the look, the collider and the start-up of three tiles that carry a group mask. TileEx
 * takes its collider from its big-tile data and can refresh a whole block of cells, UtilityTile
 * shows nothing, and SpriteSyncTile derives its sprite from the layers above it. For that it lets
 * the upper tile fill the same TileData and then overwrites the fields that must be its own.
 */
#include "world/tiles/TileEx.h"

#include <algorithm>

#include "engine/tiles/Tilemap.h"
#include "world/tiles/ITileGameObject.h"

namespace Tolvar::SDK {

void TileEx::Describe(TypeBuilder<TileEx>& type) {
    type.Name("Tolvar.SDK.Tilemaps.TileEx")
        .Base<Tile>()
        .Field("groupMask", &TileEx::groupMask)
        .Field("bigTile", &TileEx::bigTile)
        .Field("isRelatedToRuleTile", &TileEx::isRelatedToRuleTile);
}

void TileEx::RefreshTile(Cell3 position, Tilemap& tilemap) const {
    if (!isRelatedToRuleTile) return tilemap.RefreshTile(position);
    // The block starts 2 cells before the position on each axis and is 5 long, so x = 10 covers 8
    // to 12. That makes 125 refreshes, the cell itself included.
    const CellBox around{position - Cell3{2, 2, 2}, {5, 5, 5}};
    for (size_t i = 0; i < around.Count(); ++i) tilemap.RefreshTile(around.CellAt(i));
}

void TileEx::GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const {
    // The base call comes first, because the collider it may write is replaced by the big-tile
    // one.
    Tile::GetTileData(position, tilemap, data);
    data.collider = bigTile.ColliderType();
}

bool TileEx::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    ITileGameObject::TryInit(object, position, tilemap);
    return true;
}

void UtilityTile::Describe(TypeBuilder<UtilityTile>& type) {
    type.Name("Tolvar.SDK.Tilemaps.UtilityTile")
        .Base<TileBase>()
        .Field("ColliderType", &UtilityTile::ColliderType)
        .Field("groupMask", &UtilityTile::groupMask);
}

void UtilityTile::GetTileData(Cell3, const Tilemap&, TileData& data) const {
    data.sprite = nullptr;
    data.collider = ColliderType;
}

void SpriteSyncTile::SwapInfo::Describe(TypeBuilder<SwapInfo>& type) {
    type.Field("Source", &SwapInfo::Source).Field("Target", &SwapInfo::Target);
}

void SpriteSyncTile::Describe(TypeBuilder<SpriteSyncTile>& type) {
    type.Name("Tolvar.SDK.Tilemaps.SpriteSyncTile")
        .Base<TileBase>()
        .Field("defaultSprite", &SpriteSyncTile::defaultSprite)
        .Field("gameObject", &SpriteSyncTile::gameObject)
        .Field("groupMask", &SpriteSyncTile::groupMask)
        .Field("swaps", &SpriteSyncTile::swaps);
}

bool SpriteSyncTile::GetReferenceData(Cell3 position, const Tilemap& tilemap, TileData& data) {
    const TileBase* const tile = tilemap.GetTile(position);
    if (tile == nullptr) return false;
    // The tile above may be a SpriteSyncTile that looks further up in turn. This ends, because
    // each one starts a layer above itself and stops at the top of the bounds.
    tile->GetTileData(position, tilemap, data);
    return static_cast<bool>(data.sprite);
}

void SpriteSyncTile::GetTileData(Cell3 position, const Tilemap& tilemap, TileData& data) const {
    Ref<Sprite> sprite = defaultSprite;
    for (int z = position.z + 1; z < tilemap.CellBounds().End().z; ++z) {
        if (!GetReferenceData({position.x, position.y, z}, tilemap, data)) continue;
        // Searching from the back lets the last entry win when several have the same Source. A
        // sprite without an entry doesn't end the search, which goes on one layer higher.
        const auto swap = std::ranges::find(swaps.rbegin(), swaps.rend(), data.sprite, &SwapInfo::Source);
        if (swap == swaps.rend()) continue;
        sprite = swap->Target;
        data.flags = TileFlags::LockTransform;
        break;
    }
    // Written only after the loop, because each look at an upper tile can overwrite the sprite in
    // the data. The frames go too, as they came with the upper tile's sprite.
    data.sprite = sprite;
    data.frames.clear();
    data.gameObject = gameObject;
    data.collider = TileCollider::Sprite;
}

bool SpriteSyncTile::StartUp(Cell3 position, Tilemap& tilemap, SceneObject* object) const {
    ITileGameObject::TryInit(object, position, tilemap);
    return true;
}

}  // namespace Tolvar::SDK
