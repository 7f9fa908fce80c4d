/*
 * Computes which nodes a fence occupies and which way each piece faces. Lay starts from a ring
 * around the house, then repeats one pattern: Mark steps collect the directions of sides that must
 * move, and Shift moves those sides one node inward, rebuilds the zone and clears the marks. The
 * zone must match the current pieces, because the corner and outside tests read it.
 */
#include "town/fences/FenceLayout.h"

#include <algorithm>

#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

// A Cell's y runs along the world's z axis.
constexpr Cell TowardRight{1, 0}, TowardLeft{-1, 0}, TowardUp{0, 1}, TowardDown{0, -1};

bool Lists(const std::vector<Node*>& nodes, const Node* node) { return std::ranges::find(nodes, node) != nodes.end(); }

}  // namespace

std::vector<FenceTile> FenceLayout::Lay(Map& map, const Bounds& house, const Ground& ground) {
    FenceLayout layout(map, ground);
    layout.LayRing(house);
    layout.MarkBlockedSides();
    // Each Shift moves a side by at most one node, however often it is marked, so a side ends at
    // most three nodes inward.
    layout.Shift();
    layout.MarkBlockedSides();
    layout.MarkBlockedCorners();
    layout.Shift();
    layout.MarkDecorations(house);
    layout.Shift();
    return std::move(layout.fenceTiles);
}

bool FenceLayout::IsEntrace(Map& map, const FenceTile& tile) {
    const Node* inner = map.At(tile.Node->Position + tile.Direction);
    return tile.Node->Tags() == Node::Tag::Path && inner != nullptr &&
           (inner->Tags() == Node::Tag::Path || inner->Tags() == Node::Tag::Sidewalk);
}

std::vector<Node*> FenceLayout::NodesAround(const Bounds& house, float margin) const {
    return map.GetNodesInArea(Bounds{house.center, house.size + Vec3{2 * margin, 0, 2 * margin}});
}

bool FenceLayout::IsInZone(const Node& from, Cell step) const { return Lists(zone, map.At(from.Position + step)); }

bool FenceLayout::IsMarked(Cell direction) const {
    return std::ranges::find(shiftingDirections, direction) != shiftingDirections.end();
}

// The ends of a line count as corners too.
bool FenceLayout::IsCornerNode(const Node& node) const {
    return !(IsInZone(node, TowardUp) && IsInZone(node, TowardDown)) &&
           !(IsInZone(node, TowardLeft) && IsInZone(node, TowardRight));
}

void FenceLayout::LayRing(const Bounds& house) {
    zone = NodesAround(house, 2);
    const std::vector<Node*> inside = NodesAround(house, 1);
    // For a 2 by 2 house the areas measure 6 by 6 and 4 by 4, which leaves a ring one node wide.
    std::erase_if(zone, [&](const Node* node) { return Lists(inside, node); });
    for (Node* node : zone) {
        const Vec3 offset = node->WorldPosition() - house.center;
        if ((IsInZone(*node, TowardUp) || IsInZone(*node, TowardDown)) && offset.x != 0) {
            fenceTiles.push_back({node, offset.x < 0 ? TowardRight : TowardLeft});
        }
        // A corner has neighbours along both axes, so it can pass both tests and get two pieces.
        if ((IsInZone(*node, TowardLeft) || IsInZone(*node, TowardRight)) && offset.z != 0) {
            fenceTiles.push_back({node, offset.z < 0 ? TowardUp : TowardDown});
        }
    }
}

void FenceLayout::MarkBlockedSides() {
    for (const FenceTile& tile : fenceTiles) {
        // A blocked corner is left to MarkBlockedCorners, because it doesn't show which of its two
        // sides should move.
        if (!ground.isAvailable(*tile.Node) && !IsCornerNode(*tile.Node)) shiftingDirections.push_back(tile.Direction);
    }
}

// One of the two sides is enough to free a corner.
void FenceLayout::MarkBlockedCorners() {
    for (const FenceTile& tile : fenceTiles) {
        if (ground.isAvailable(*tile.Node) || !IsCornerNode(*tile.Node)) continue;
        const auto stays = [&](const FenceTile& other) {
            // Once one side of the corner is marked, the other piece finds no unmarked partner, so
            // this corner doesn't move both sides.
            return &other != &tile && other.Node == tile.Node && !IsMarked(other.Direction);
        };
        if (std::ranges::any_of(fenceTiles, stays)) shiftingDirections.push_back(tile.Direction);
    }
}

// A side moves if a decoration on it reaches outside the fence.
void FenceLayout::MarkDecorations(const Bounds& house) {
    const std::vector<Node*> margin = NodesAround(house, 1);
    const auto isOutside = [&](const Node* node) { return !Lists(zone, node) && !Lists(margin, node); };
    for (const FenceTile& tile : fenceTiles) {
        const std::optional<Bounds> decoration = ground.decorationOn(*tile.Node);
        if (decoration && std::ranges::any_of(map.GetNodesInArea(*decoration), isOutside)) {
            shiftingDirections.push_back(tile.Direction);
        }
    }
}

// Shortens the two sides that are perpendicular to a moving one, so that the corners close again.
void FenceLayout::RemoveCornerNodes() {
    std::erase_if(fenceTiles, [this](const FenceTile& tile) {
        return std::ranges::any_of(shiftingDirections, [&](Cell moving) {
            const bool isPerpendicular = (moving.x == 0) != (tile.Direction.x == 0);
            // Say the left side moves from x = 0 to x = 1: the bottom piece at x = 0 has no
            // neighbour at x = -1 and goes, while the one at x = 1 stays and meets the moved side.
            return isPerpendicular && !IsInZone(*tile.Node, Cell{} - moving);
        });
    });
}

void FenceLayout::Shift() {
    // This must run before the pieces move, as it compares them with the old zone.
    RemoveCornerNodes();
    for (FenceTile& tile : fenceTiles) {
        if (IsMarked(tile.Direction)) tile.Node = map.At(tile.Node->Position + tile.Direction);
    }
    std::erase_if(fenceTiles, [](const FenceTile& tile) { return tile.Node == nullptr; });
    zone.clear();
    for (const FenceTile& tile : fenceTiles) zone.push_back(tile.Node);
    shiftingDirections.clear();
}

}  // namespace Tolvar::SDK
