/*
 * Tests a place by turning an object's position and size into a bounding box, collecting the nodes
 * under it and asking the shared event and the object's own checkers about each node.
 * FindFreeSpace snaps the wanted position to the grid and repeats that test ring by ring around
 * it. Snapping, boxes and border tests all work on the footprint after the flip, so the results
 * agree for flipped objects.
 */
#include "core/extensions/ExVectors.h"
#include "engine/math/Rounding.h"
#include "world/map/Map.h"

/// The part of Map that finds free space for objects.
namespace Tolvar::SDK {

namespace {

// An object that is not draggable gets an empty list, which leaves the decision about its nodes to
// the event alone.
std::vector<const INodeChecker*> CheckersOf(const IMapObject& object) {
    const auto* draggable = dynamic_cast<const IMapObjectDraggable*>(&object);
    return draggable != nullptr ? draggable->GetNodeCheckers() : std::vector<const INodeChecker*>();
}

bool IsAvailable(const IMapObject& object, const std::vector<const INodeChecker*>& checkers, const Node& node) {
    return Map::IsNodeAvailable.FirstNo(object, node) &&
           std::ranges::all_of(checkers, [&](const INodeChecker* c) { return c->IsAvailable(object, node); });
}

}  // namespace

constinit StaticEvent<bool(const IMapObject&, const Node&)> Map::IsNodeAvailable;

bool Map::NodeIsAvailable(const IMapObject& object, const Node& node) {
    return IsAvailable(object, CheckersOf(object), node);
}

bool Map::CheckFreeSpace(const IMapObject& object, const std::vector<Node*>& nodes) {
    const std::vector<const INodeChecker*> checkers = CheckersOf(object);
    // The test for an empty list is needed because all_of accepts one, and an area without nodes
    // must not count as free.
    return !nodes.empty() &&
           std::ranges::all_of(nodes, [&](const Node* node) { return IsAvailable(object, checkers, *node); });
}

bool Map::CheckFreeSpace(const IMapObject& object, Vec3 position) {
    return instance && CheckFreeSpace(object, instance->GetNodesInArea(GetBoundingBox(object, position)));
}

bool Map::FindFreeSpace(const IMapObject& object, Vec3 position, Vec3& result, int radius) {
    const Vec3 size = object.GetSize(false);
    // `result` is set before the first test, so after a failed search it holds the snapped start
    // and not a free place.
    const Vec3 start = result = SnapToNavGrid(position, size, object.IsFlipped());
    if (CheckFreeSpace(object, start)) return true;
    // Without a given radius the longer side sets the number of rings: a 3 by 2 object gets 2, a 1
    // by 1 object still gets 1, and an 8 by 8 object stops at 4.
    if (radius <= 0) radius = std::clamp(ToInt(std::max(size.x, size.z)) - 1, 1, 4);
    const auto take = [&](int x, int z) {
        const Vec3 place{start.x + static_cast<float>(x), 0, start.z + static_cast<float>(z)};
        // CheckFreeSpace ignores cells outside the map, so check the borders too.
        if (!IsWithinMapBorders(place, size, object.IsFlipped()) || !CheckFreeSpace(object, place)) return false;
        result = place;
        return true;
    };
    // A ring is a square outline. Its two columns come before its two rows, the negative side
    // first, and each side is walked from its middle towards the corners, so ring 1 starts with
    // (-1, 0) and (-1, 1). The first free place wins, so changing this order changes where objects
    // land.
    for (int ring = 1; ring <= radius; ++ring) {
        for (const bool isRow : {false, true}) {
            for (const int side : {-ring, ring}) {
                for (const int way : {1, -1}) {
                    for (int i = 0; i <= ring; ++i) {
                        if (isRow ? take(i * way, side) : take(side, i * way)) return true;
                    }
                }
            }
        }
    }
    return false;
}

Vec3 Map::SnapToNavGrid(Vec3 position, Vec3 size, bool isFlipped) {
    if (!instance) return position;
    const Vec3 turned = ExVectors::FlipXZ(size, isFlipped), middle = instance->GetObject().Position();
    // Half of the room left beside the object: in bounds 40 wide, an object 4 wide may be at most
    // 18 from the middle.
    const Vec3 reach = (instance->sceneBounds.size - turned) * 0.5f;
    position.x = Clamp(position.x, middle.x - reach.x, middle.x + reach.x);
    position.z = Clamp(position.z, middle.z - reach.z, middle.z + reach.z);
    return ExVectors::Snap(position, turned, {.y = false});
}

Vec3 Map::SnapToNavGrid(IMapObject& object) {
    const Vec3 place = SnapToNavGrid(object.GetObject().Position(), object.GetSize(false), object.IsFlipped());
    object.GetObject().SetPosition(place);
    return place;
}

Bounds Map::SnapToNavGrid(const Bounds& bounds) {
    const CellRange cells = GetBoundingBoxLocal(bounds);
    // The last cell belongs to the range, so one more is added: cells 2 to 4 span three cells, not
    // two. This overload needs an existing map.
    const Vec3 from = instance->Map2World(cells.first), to = instance->Map2World(cells.last + Cell{1, 1});
    return {(from + to) * 0.5f, to - from};
}

Bounds Map::GetBoundingBox(const IMapObject& object) { return GetBoundingBox(object, object.GetObject().Position()); }

Bounds Map::GetBoundingBox(const IMapObject& object, Vec3 position) {
    return GetBoundingBox(position, object.GetSize(false), object.IsFlipped());
}

Bounds Map::GetBoundingBox(Vec3 position, Vec3 size, bool isFlipped) {
    const Vec3 turned = ExVectors::FlipXZ(size, isFlipped);
    // The box reaches from ColliderSinkHeight below the position up to the object's full height.
    // With height 2 and a sink of 0.5, the centre is raised by 0.75 and the box is 2.5 high.
    return {position + Up * ((size.y - ColliderSinkHeight) / 2), {turned.x, size.y + ColliderSinkHeight, turned.z}};
}

bool Map::IsWithinMapBorders(Vec3 position, Vec3 size, bool isFlipped) {
    if (!instance) return false;
    const Vec3 turned = ExVectors::FlipXZ(size, isFlipped), offset = instance->GetObject().Position() - position;
    // Touching the border still counts as inside. The map's `size` is in cells, so its y is
    // compared with the world's z.
    return std::abs(offset.x) + turned.x / 2 <= static_cast<float>(instance->size.x) / 2 &&
           std::abs(offset.z) + turned.z / 2 <= static_cast<float>(instance->size.y) / 2;
}

bool Map::IsWithinMapBorders(const IMapObject& object) {
    return IsWithinMapBorders(object.GetObject().Position(), object.GetSize(false), object.IsFlipped());
}

}  // namespace Tolvar::SDK
