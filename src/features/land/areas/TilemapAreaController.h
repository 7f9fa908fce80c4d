#pragma once

#include "core/Core.h"
#include "engine/tiles/Tilemap.h"
#include "engine/types/DesignerEvent.h"

namespace Tolvar::SDK {

/// Records, clears and repaints a box of ground around its object on several tile maps. With its two events bound to
/// `PasteTiles` and `ClearTiles`, a patch of painted ground comes and goes with the object.
class TilemapAreaController final : public Component {
public:
    static void Describe(TypeBuilder<TilemapAreaController>& type);

    /// Finds the cells of the box on each tile map, and forgets the recorded tiles.
    void PrepareAreas();
    void CopyTiles();
    void PasteTiles();
    void ClearTiles();
    void DeleteData() { saved.clear(); }

    void OnEnable() override { onEnabledAction.Raise(); }
    void OnDisable() override { onDisabledAction.Raise(); }

private:
    struct TileBlock {
        static void Describe(TypeBuilder<TileBlock>& type);

        Ref<Engine::Tilemap> Tilemap;
        CellBox Area;
        std::vector<Ref<TileBase>> Tiles = {};
    };

    std::vector<Ref<Tilemap>> tilemaps;
    Vec2 size{10, 10};
    DesignerEvent onEnabledAction, onDisabledAction;
    std::vector<TileBlock> saved;
};

}  // namespace Tolvar::SDK
