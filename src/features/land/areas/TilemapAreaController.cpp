/*
 * Remembers the tiles in a box around the object on several tile maps, and can empty or repaint
 * the same cells later. PrepareAreas has to come first, as the other operations work on the blocks
 * it creates, and CopyTiles must fill these before PasteTiles has anything to restore. Each block
 * keeps its own tile map and cells.
 */
#include "land/areas/TilemapAreaController.h"

#include "engine/types/TypeBuilder.h"
#include "world/tiles/ExTilemap.h"

namespace Tolvar::SDK {

void TilemapAreaController::TileBlock::Describe(TypeBuilder<TileBlock>& type) {
    type.Field("Tilemap", &TileBlock::Tilemap).Field("Area", &TileBlock::Area).Field("Tiles", &TileBlock::Tiles);
}

void TilemapAreaController::Describe(TypeBuilder<TilemapAreaController>& type) {
    type.Name("Tolvar.SDK.TilemapAreaController")
        .Base<Component>()
        .Field("Tilemaps", &TilemapAreaController::tilemaps)
        .Field("Size", &TilemapAreaController::size)
        .Field("OnEnabledAction", &TilemapAreaController::onEnabledAction)
        .Field("OnDisabledAction", &TilemapAreaController::onDisabledAction)
        .Field("saved", &TilemapAreaController::saved)
        .Operation("PrepareAreas", &TilemapAreaController::PrepareAreas)
        .Operation("CopyTiles", &TilemapAreaController::CopyTiles)
        .Operation("PasteTiles", &TilemapAreaController::PasteTiles)
        .Operation("ClearTiles", &TilemapAreaController::ClearTiles)
        .Operation("DeleteData", &TilemapAreaController::DeleteData);
}

// The boxes follow from the position and size at the moment of the call. If either changes later,
// the blocks keep the old cells until this runs again, which also drops their tiles.
void TilemapAreaController::PrepareAreas() {
    saved.clear();
    for (const Ref<Tilemap>& tilemap : tilemaps) {
        saved.push_back({tilemap, ExTilemap::GetBoundsOnTilemap(tilemap, GetObject().Position(), size)});
    }
}

void TilemapAreaController::CopyTiles() {
    for (TileBlock& block : saved) {
        if (block.Tilemap) block.Tiles = block.Tilemap->GetTilesBlock(block.Area);
    }
}

void TilemapAreaController::PasteTiles() {
    for (const TileBlock& block : saved) {
        if (block.Tilemap) block.Tilemap->SetTilesBlock(block.Area, block.Tiles);
    }
}

void TilemapAreaController::ClearTiles() {
    for (const TileBlock& block : saved) {
        // Writes one empty reference per cell: a box of 10 by 10 by 1 cells needs 100. The
        // recorded tiles in the block stay, so PasteTiles can bring the ground back.
        if (block.Tilemap) block.Tilemap->SetTilesBlock(block.Area, std::vector<Ref<TileBase>>(block.Area.Count()));
    }
}

}  // namespace Tolvar::SDK
