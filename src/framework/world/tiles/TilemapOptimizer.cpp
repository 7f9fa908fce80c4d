/*
 * Splits a tile map into one child map per layer, drawn in chunk mode, and leaves only the tiles
 * listed in `requireSorting` in the original. Optimize reads the layers one after another, has
 * CreateNewTilemap copy the settings for each child, and rewrites the source at the end.
 */
#include "world/tiles/TilemapOptimizer.h"

#include <fmt/format.h>

#include <algorithm>

#include "world/tiles/GridNoise.h"

namespace Tolvar::SDK {

void TilemapOptimizer::Describe(TypeBuilder<TilemapOptimizer>& type) {
    type.Name("Tolvar.SDK.Tilemaps.TilemapOptimizer")
        .Base<Component>()
        .Field("requireSorting", &TilemapOptimizer::requireSorting);
}

TilemapOptimizer::NewTilemap TilemapOptimizer::CreateNewTilemap(const Tilemap& source, SceneObject& parent,
                                                                std::string name) {
    SceneObject& object = SceneObject::Create(std::move(name), &parent);
    object.SetLayer(source.GetObject().Layer());
    // The new map gets no noise of its own, only a proxy to that of the source, and only if there
    // is one.
    if (const Ref<GridNoise> noise = source.Find<GridNoise>()) object.Add<GridNoiseProxy>().Source = noise;
    auto& tilemap = object.Add<Tilemap>();
    tilemap.CopySettings(source);
    auto& renderer = object.Add<TilemapRenderer>();
    if (const Ref<TilemapRenderer> original = source.Find<TilemapRenderer>()) renderer.CopySettings(*original);
    return {tilemap, renderer};
}

void TilemapOptimizer::Optimize() {
    if (const Ref<Tilemap> tilemap = Find<Tilemap>()) Optimize(*tilemap);
}

void TilemapOptimizer::Optimize(Tilemap& tilemap) {
    // Trims the bounds first, so that the loops visit no needless empty layers and cells.
    tilemap.CompressBounds();
    const CellBox bounds = tilemap.CellBounds();
    // `moved` is emptied for each layer, while `kept` gathers tiles from all of them.
    std::vector<TileChange> moved, kept;
    for (int z = bounds.position.z; z < bounds.End().z; ++z) {
        const CellBox layer{{bounds.position.x, bounds.position.y, z}, {bounds.size.x, bounds.size.y, 1}};
        moved.clear();
        for (size_t i = layer.Count(); i-- > 0;) {
            const Cell3 cell = layer.CellAt(i);
            const Ref<TileBase> tile = tilemap.GetTile(cell);
            if (!tile) continue;
            const bool stays = std::ranges::find(requireSorting, tile) != requireSorting.end();
            (stays ? kept : moved).push_back({cell, tile, tilemap.GetColor(cell), tilemap.GetTransform(cell)});
        }
        // A layer with no tiles to move gets no child map.
        if (moved.empty()) continue;
        const NewTilemap split =
            CreateNewTilemap(tilemap, tilemap.GetObject(), fmt::format("{}: {}", tilemap.Name(), z));
        split.renderer.SetMode(TilemapRenderer::Mode::Chunk);
        split.tilemap.SetTiles(moved);
    }
    // Clearing has to wait until all layers have been read. It removes the sorted tiles as well,
    // so they are put back with their colours and transforms.
    tilemap.ClearAllTiles();
    tilemap.SetTiles(kept);
}

}  // namespace Tolvar::SDK
