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

/// The ground, one letter for each cell: rows from the far edge to the near one. Roads and rivers find their bends and
/// crossings by themselves, and the map hears where they are.
class Ground final : public Component {
public:
    struct Tile {
        static void Describe(TypeBuilder<Tile>& type);

        Ref<Sprite> sprite = {};
        float turn = 0;  // degrees, clockwise from above
        Tolvar::SDK::Node::Tag tag = Tolvar::SDK::Node::Tag::Normal;
        /// The letters in which it goes on. With them the sprite is a straight piece, and the others are as in
        /// art/README.md.
        std::string joins = {};
        Ref<Sprite> end = {}, bend = {}, tee = {}, cross = {};
        Ref<Sprite> inner = {};  // for a cross with a hole at one corner
    };

    static void Describe(TypeBuilder<Ground>& type);

    /// So many cells go on beyond each edge, like those at the edge.
    int Margin() const { return margin; }
    /// In cells, without the margin.
    Cell Size() const;
    /// Counted from the near left one; in the margin too.
    const Tile* TileAt(Cell cell) const;
    Vec3 PlaceOf(Cell cell) const;

    void OnCreate() override;

private:
    char LetterAt(Cell cell) const;
    void AddTile(Cell cell, const Tile& tile);
    void AddSprite(Cell cell, const Sprite& sprite, float turn);
    void TagCells() const;

    std::vector<std::string> rows;
    std::unordered_map<std::string, Tile> tiles;  // by letter
    int margin = 0;

    Owned<Mesh> mesh;
    Owned<Material> material;
    std::vector<Gpu::MeshVertex> vertices;
    std::vector<uint32_t> triangles;
};

}  // namespace Game
