#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/tiles/Tile.h"

namespace Engine {

/// A picture drawn with one letter for each cell, in a file of its own so that several tile maps can read it.
class TilePainting final : public Asset {
public:
    static void Describe(TypeBuilder<TilePainting>& type);

    std::vector<std::string> rows;  // from the highest y to the lowest
    Cell origin;                    // the cell of the first letter in the last row
};

/// The tiles that a content file puts on one layer of a tile map.
struct TileLayer {
    static void Describe(TypeBuilder<TileLayer>& type);

    /// As in `TilePainting`. A layer without rows uses the painting of its tile map.
    std::vector<std::string> rows;
    Cell origin;
    int z = 0;
    /// Each key lists the letters that stand for one tile. Other letters leave their cells as they are.
    std::map<std::string, Ref<TileBase>> legend;

    /// Calls `put` for each letter that has a tile.
    void ForEachTile(const TilePainting* painting, const std::function<void(Cell3, TileBase&)>& put) const;
};

}  // namespace Engine
