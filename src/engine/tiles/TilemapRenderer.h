#pragma once

#include <array>
#include <limits>

#include "engine/drawing/Drawable.h"
#include "engine/drawing/Texture.h"
#include "engine/gpu/Mesh.h"
#include "engine/tiles/Tilemap.h"

namespace Engine {

/// Draws the `Tilemap` of its object. The geometry is rebuilt only when the tile map has changed.
class TilemapRenderer final : public Drawable {
public:
    enum class Mode : uint8_t {
        /// All tiles take one place in the order of drawing. Tiles from one atlas cost one draw call.
        Chunk,
        /// Each tile is sorted among the other drawables by its own depth.
        Individual
    };
    /// The corner whose tile is drawn first within a layer of a chunk. Lower layers always come before higher ones.
    enum class SortOrder : uint8_t { BottomLeft, BottomRight, TopLeft, TopRight };

    static void Describe(TypeBuilder<TilemapRenderer>& type);

    Mode GetMode() const { return mode; }
    void SetMode(Mode newMode);
    /// Takes the mode, sort order, material, sorting layer and sorting order of `source`.
    void CopySettings(const TilemapRenderer& source);

    Bounds WorldBounds() const override { return bounds.Through(GetObject().ToWorld()); }
    void Draw(Gpu::Pass& pass, const Camera& camera) override;

    void OnEnable() override;
    void OnViewUpdate() override;
    void OnDisable() override;

private:
    class TileView;

    /// A tile's rectangle in the space of the tile map.
    struct Quad {
        std::array<Gpu::Vertex, 4> corners;
        Ref<Texture> texture;  // none when there is nothing to draw
    };
    /// Consecutive tiles of the chunk that share a texture.
    struct Run {
        Ref<Texture> texture;
        int firstIndex, indexCount;
    };

    bool IsOutdated() const;
    void Rebuild();
    void SortCells();
    Ref<Sprite> CurrentSprite(const TileData& data);
    Quad QuadOf(Cell3 position);
    void BuildChunk();
    void BuildViews();
    void DestroyViews();

    Mode mode = Mode::Chunk;
    SortOrder sortOrder = SortOrder::BottomLeft;

    Ref<Tilemap> tilemap;
    uint64_t builtVersion = 0, sortedVersion = 0;
    double nextFrameTime = std::numeric_limits<double>::infinity();  // when an animated tile changes its sprite
    std::vector<Ref<Sprite>> waiting;                                // sprites whose atlas has not arrived
    std::vector<Cell3> cells;                                        // in the order of drawing
    Bounds bounds;
    Gpu::Mesh mesh;
    std::vector<Run> runs;
    std::unordered_map<Cell3, Ref<SceneObject>> views;
};

}  // namespace Engine
