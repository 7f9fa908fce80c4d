/*
 * Feeds walls to the map and to the navigation mesh. ApplyObstacles adds mapTag to the cells in
 * nodes, while Collect turns rects into boxes; neither list is derived from the other here.
 */
#include "exploring/guidance/MazeBorder.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "land/areas/AreaBorders.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

void MazeBorder::Describe(TypeBuilder<MazeBorder>& type) {
    type.Name("Tolvar.SDK.MazeBorder")
        .Base<NavMeshCollector>()
        .Field("nodes", &MazeBorder::nodes)
        .Field("rects", &MazeBorder::rects)
        .Field("mapTag", &MazeBorder::mapTag);
}

bool MazeBorder::IsBorderView(const Component& view) {
    return dynamic_cast<const MazeBorderView*>(&view) != nullptr ||
           dynamic_cast<const AreaBorderBase*>(&view) != nullptr;
}

void MazeBorder::OnCreate() {
    Map::OnRegionsBake.Add<&MazeBorder::ApplyObstacles>(this);
    // If the map already exists, its bake may be over, so the tags can't wait for the next one.
    if (Map::IsInitialized()) ApplyObstacles();
}

std::vector<Node*> MazeBorder::MapNodes() const {
    std::vector<Node*> found;
    for (const Cell offset : nodes) {
        Node* const node = Map::Instance()->At(Map::WorldGrid2MapGrid(offset));
        if (node != nullptr && std::ranges::find(found, node) == found.end()) found.push_back(node);
    }
    return found;
}

void MazeBorder::ApplyObstacles() {
    for (Node* node : MapNodes()) node->SetTags(Node::TagsMerge(node->Tags(), mapTag));
}

void MazeBorder::Collect(const NavSurface&, std::vector<NavBox>& sources) {
    for (const CellRect& rect : rects) {
        // A rect at (2, 3) that is 4 wide and 1 high gives size (4, 0, 1) and centre (4, 0, 3.5),
        // because its y runs along z.
        const Vec3 corner{static_cast<float>(rect.x), 0, static_cast<float>(rect.y)};
        const Vec3 size{static_cast<float>(rect.width), 0, static_cast<float>(rect.height)};
        sources.push_back({corner + size * 0.5f, size, NavBox::NotWalkable});
    }
}

}  // namespace Tolvar::SDK
