#pragma once

#include "core/Core.h"
#include "engine/tiles/TilemapRenderer.h"

namespace Tolvar::SDK {

/// Moves each layer of its tile map into a new child tile map that is drawn as one chunk. Only the tiles that must be
/// sorted among the scene's other sprites stay. After the split, a rule tile sees only the tiles of its own layer.
class TilemapOptimizer final : public Component {
public:
    struct NewTilemap {
        Tilemap& tilemap;
        TilemapRenderer& renderer;
    };

    static void Describe(TypeBuilder<TilemapOptimizer>& type);

    /// Creates an empty tile map with the settings and the noise of `source`.
    static NewTilemap CreateNewTilemap(const Tilemap& source, SceneObject& parent, std::string name);

    /// Optimises the tile map on this object, if there is one.
    void Optimize();
    void Optimize(Tilemap& tilemap);

    void OnCreate() override { Optimize(); }

private:
    std::vector<Ref<TileBase>> requireSorting;
};

}  // namespace Tolvar::SDK
