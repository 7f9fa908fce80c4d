#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Owned.h"
#include "engine/scene/Component.h"
#include "world/map/Node.h"

namespace Game {

using namespace Engine;

/// Builds the ground mesh from rows of letters, one letter per cell, listed from the far edge to the near edge. Road
/// and river tiles choose their bends and crossings from their neighbours. Each tile also tags its map node.
class Ground final : public Component {
public:
    struct Tile {
        static void Describe(TypeBuilder<Tile>& type);

        Ref<Sprite> sprite = {};
        float turn = 0;  // Rotation in degrees, clockwise as seen from above.
        Tolvar::SDK::Node::Tag tag = Tolvar::SDK::Node::Tag::Normal;
        /// The letters of the tiles that this one connects to. If set, `sprite` is the straight piece; art/README.md
        /// describes the other pieces.
        std::string joins = {};
        Ref<Sprite> end = {}, bend = {}, tee = {}, cross = {};
        Ref<Sprite> inner = {};  // Replaces `cross` when one diagonal neighbour is missing.
    };

    static void Describe(TypeBuilder<Ground>& type);

    /// The number of extra cells drawn beyond each edge, repeating the cells at that edge.
    int Margin() const { return margin; }
    /// The size in cells, excluding the margin.
    Cell Size() const;
    /// `cell` is counted from the near left corner and may lie in the margin.
    const Tile* TileAt(Cell cell) const;
    Vec3 PlaceOf(Cell cell) const;

    void OnCreate() override;

private:
    char LetterAt(Cell cell) const;
    void AddTile(Cell cell, const Tile& tile);
    void AddSprite(Cell cell, const Sprite& sprite, float turn);
    void TagCells() const;

    std::vector<std::string> rows;
    std::unordered_map<std::string, Tile> tiles;  // Keyed by letter.
    int margin = 0;

    Owned<Mesh> mesh;
    Owned<Material> material;
    std::vector<Gpu::MeshVertex> vertices;
    std::vector<uint32_t> triangles;
};

}  // namespace Game
