#pragma once

#include <optional>

#include "engine/tiles/Tilemap.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

/// Writes node tags into the map after every regions bake, so that the tags follow what the ground shows.
///
/// Unless the content gives `generatedData`, it is baked at the first use from the tile maps on this object and below
/// it. A tile in the group of a tag override gives that tag, and any other tile with a collider gives `defaultTag`.
/// Later tile maps and higher layers win. Other cells get `emptyAreaTag`, or are left alone if that is `Normal`.
class TilemapObstacles final : public Component {
public:
    struct TagOverride {
        static void Describe(TypeBuilder<TagOverride>& type);

        int TileGroup = 0;  // an index into `TileExSettings::Groups`
        Node::Tag MapTag = Node::Tag::Normal;
    };
    struct NodeData {
        static void Describe(TypeBuilder<NodeData>& type);

        Cell Position;
        Node::Tag Tag = Node::Tag::Normal;
    };

    static void Describe(TypeBuilder<TilemapObstacles>& type);

    void ApplyObstacles();

    void OnEnable() override;
    void OnDisable() override;

private:
    void Bake();
    std::optional<Node::Tag> TagOf(const Tilemap& tilemap, Cell3 position) const;

    Node::Tag defaultTag = Node::Tag::Blocked;
    std::vector<TagOverride> tagOverrides;
    Node::Tag emptyAreaTag = Node::Tag::Normal;
    Vec2 offset;  // moves the tags along the world's x and z
    std::vector<NodeData> generatedData;
};

}  // namespace Tolvar::SDK
