/*
 * Turns rows of letters into calls that place tiles, one for each letter that the legend knows.
 */
#include "engine/tiles/TilePainting.h"

namespace Engine {

void TilePainting::Describe(TypeBuilder<TilePainting>& type) {
    type.Name("TilePainting").Base<Asset>().Field("rows", &TilePainting::rows).Field("origin", &TilePainting::origin);
}

void TileLayer::Describe(TypeBuilder<TileLayer>& type) {
    type.Field("rows", &TileLayer::rows)
        .Field("origin", &TileLayer::origin)
        .Field("z", &TileLayer::z)
        .Field("legend", &TileLayer::legend);
}

void TileLayer::ForEachTile(const TilePainting* painting, const std::function<void(Cell3, TileBase&)>& put) const {
    // Indexed by the letter as an unsigned char, because a plain char can be negative. A letter
    // found in two keys gets the tile of the key that sorts last.
    TileBase* tileOfLetter[256] = {};
    for (const auto& [letters, tile] : legend) {
        for (const char letter : letters) tileOfLetter[static_cast<unsigned char>(letter)] = tile.Get();
    }
    if (!rows.empty()) painting = nullptr;
    const std::vector<std::string>& lines = painting ? painting->rows : rows;
    const Cell first = painting ? painting->origin : origin;
    // Rows run downwards: three rows with an origin y of 0 get y = 2, 1 and 0.
    int y = first.y + static_cast<int>(lines.size());
    for (const std::string& line : lines) {
        --y;
        int x = first.x;
        for (const char letter : line) {
            if (TileBase* tile = tileOfLetter[static_cast<unsigned char>(letter)]) put({x, y, z}, *tile);
            ++x;
        }
    }
}

}  // namespace Engine
