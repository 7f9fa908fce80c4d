/*
 * Supplies what a tile asset tells a tile map about a cell. `Tile` copies its own fields into the
 * `TileData` it is handed and ignores the position, so one asset can serve many cells, while
 * `TileBase` holds the default hooks. The two free functions build matrices that fit
 * `TileData::transform`.
 */
#include "engine/tiles/Tile.h"

#include "engine/tiles/Tilemap.h"

namespace Engine {

void TileBase::Describe(TypeBuilder<TileBase>& type) { type.Base<Asset>(); }

// `Tilemap::Put` calls this during an edit, where it only marks the cell as stale. A cell that was
// just emptied has no slot and is skipped.
void TileBase::RefreshTile(Cell3 position, Tilemap& tilemap) const { tilemap.RefreshTile(position); }

bool TileBase::StartUp(Cell3, Tilemap&, SceneObject*) const { return true; }

void Tile::Describe(TypeBuilder<Tile>& type) {
    type.Name("Tile")
        .Base<TileBase>()
        .Field("sprite", &Tile::sprite)
        .Field("color", &Tile::color)
        .Field("shift", &Tile::shift)
        .Field("scale", &Tile::scale)
        .Field("angle", &Tile::angle)
        .Field("gameObject", &Tile::gameObject)
        .Field("flags", &Tile::flags)
        .Field("collider", &Tile::collider);
}

void Tile::GetTileData(Cell3, const Tilemap&, TileData& data) const {
    data.sprite = sprite;
    data.color = color;
    data.transform =
        Matrix4::Placement({shift.x, shift.y, 0}, Quaternion::AxisAngle(Forward, angle), {scale.x, scale.y, 1});
    data.gameObject = gameObject;
    data.flags = flags;
    data.collider = collider;
}

void TileSet::Describe(TypeBuilder<TileSet>& type) { type.Name("TileSet").Base<Asset>(); }

Matrix4 TileRotation(float degrees) {
    return Matrix4::Placement({}, Quaternion::AxisAngle(Forward, degrees), {1, 1, 1});
}

Matrix4 TileScale(float x, float y) { return Matrix4::Placement({}, {}, {x, y, 1}); }

}  // namespace Engine
