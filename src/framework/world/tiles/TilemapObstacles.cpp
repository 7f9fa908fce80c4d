/*
 * Bakes tile maps into a list of node tags and writes that list into the map. ApplyObstacles runs
 * on each regions bake and calls Bake only while the list is empty, so later bakes reuse the first
 * result. Bake asks TagOf about each layer of the cell under a node and stores the last answer.
 */
#include "world/tiles/TilemapObstacles.h"

#include "world/map/Map.h"
#include "world/tiles/TileExSettings.h"

namespace Tolvar::SDK {

void TilemapObstacles::TagOverride::Describe(TypeBuilder<TagOverride>& type) {
    type.Field("TileGroup", &TagOverride::TileGroup).Field("MapTag", &TagOverride::MapTag);
}

void TilemapObstacles::NodeData::Describe(TypeBuilder<NodeData>& type) {
    type.Field("Position", &NodeData::Position).Field("Tag", &NodeData::Tag);
}

void TilemapObstacles::Describe(TypeBuilder<TilemapObstacles>& type) {
    type.Name("Tolvar.SDK.Tilemaps.TilemapObstacles")
        .Base<Component>()
        .Field("defaultTag", &TilemapObstacles::defaultTag)
        .Field("tagOverrides", &TilemapObstacles::tagOverrides)
        .Field("emptyAreaTag", &TilemapObstacles::emptyAreaTag)
        .Field("offset", &TilemapObstacles::offset)
        .Field("generatedData", &TilemapObstacles::generatedData);
}

void TilemapObstacles::OnEnable() {
    Map::OnRegionsBake.Add<&TilemapObstacles::ApplyObstacles>(this);
    // The bake event may have passed before this component was enabled, so the tags are applied at
    // once.
    if (Map::IsInitialized()) ApplyObstacles();
}

void TilemapObstacles::OnDisable() { Map::OnRegionsBake.Remove<&TilemapObstacles::ApplyObstacles>(this); }

void TilemapObstacles::ApplyObstacles() {
    const Ref<Map> map = Map::Instance();
    // Baking without nodes would yield nothing, so it waits for a later call. Bake relies on this
    // check, as it uses the map without testing it.
    if (!map || map->GetNodes().empty()) return;
    if (generatedData.empty()) Bake();
    // Going backwards lets the first of several entries for one position win, because it is
    // written last.
    for (size_t i = generatedData.size(); i-- > 0;) {
        if (Node* node = map->At(generatedData[i].Position)) node->SetTags(generatedData[i].Tag);
    }
}

void TilemapObstacles::Bake() {
    Map& map = *Map::Instance();
    const std::vector<Node>& nodes = map.GetNodes();
    std::vector<std::optional<Node::Tag>> tags(nodes.size());
    for (const Ref<Tilemap>& tilemap : GetObject().FindAllBelow<Tilemap>()) {
        const Matrix4 toLocal = tilemap->GetObject().ToLocal();
        const CellBox& bounds = tilemap->CellBounds();
        for (size_t i = 0; i < nodes.size(); ++i) {
            // The offset is subtracted from the node to move the tags forward: with an offset of
            // 1, the node at x = 5 reads the tile at x = 4.
            const Vec3 middle = map.Map2World(nodes[i].Position) - Vec3{offset.x, 0, offset.y};
            Cell3 cell = tilemap->LocalToCell(toLocal.Point(middle));
            for (cell.z = bounds.position.z; cell.z < bounds.End().z; ++cell.z) {
                // An empty answer leaves an earlier tag in place, so only a layer that has a tag
                // overrides those below.
                if (const std::optional<Node::Tag> tag = TagOf(*tilemap, cell)) tags[i] = tag;
            }
        }
    }
    for (size_t i = 0; i < nodes.size(); ++i) {
        if (!tags[i] && emptyAreaTag == Node::Tag::Normal) continue;
        generatedData.push_back({nodes[i].Position, tags[i].value_or(emptyAreaTag)});
    }
}

std::optional<Node::Tag> TilemapObstacles::TagOf(const Tilemap& tilemap, Cell3 position) const {
    const TileBase* const tile = tilemap.GetTile(position);
    if (tile == nullptr) return std::nullopt;
    if (const auto* grouped = dynamic_cast<const IGroupTile*>(tile)) {
        for (const TagOverride& entry : tagOverrides) {
            // The first matching override wins, even for a tile without a collider. The plain bit
            // test also lets utility groups count, which CheckGroupMask would leave out.
            if ((grouped->GroupMask() & TileExSettings::BitOfGroup(entry.TileGroup)) != 0) return entry.MapTag;
        }
    }
    if (tilemap.GetData(position).collider == TileCollider::None) return std::nullopt;
    return defaultTag;
}

}  // namespace Tolvar::SDK
