#pragma once

#include <functional>

#include "town/fences/HouseFence.h"

namespace Tolvar::SDK {

class Map;

/// Chooses the nodes of a fence. It begins with a ring that leaves one free node around the house, and moves whole
/// sides inward where they meet obstacles.
class FenceLayout {
public:
    struct Ground {
        std::function<bool(const Node&)> isAvailable;
        /// Returns the box of the decoration that stands on a node, if any.
        std::function<std::optional<Bounds>(const Node&)> decorationOn;
    };

    /// Returns the pieces around `house`, without views. Each corner node carries two pieces.
    static std::vector<FenceTile> Lay(Map& map, const Bounds& house, const Ground& ground);
    /// Returns whether a path leads through the piece toward the house.
    static bool IsEntrace(Map& map, const FenceTile& tile);

private:
    FenceLayout(Map& townMap, const Ground& townGround) : map(townMap), ground(townGround) {}

    std::vector<Node*> NodesAround(const Bounds& house, float margin) const;
    void LayRing(const Bounds& house);
    void MarkBlockedSides();
    void MarkBlockedCorners();
    void MarkDecorations(const Bounds& house);
    /// Moves the marked sides by one node and clears the marks.
    void Shift();
    void RemoveCornerNodes();

    bool IsCornerNode(const Node& node) const;
    bool IsInZone(const Node& from, Cell step) const;
    bool IsMarked(Cell direction) const;

    Map& map;
    const Ground& ground;
    std::vector<FenceTile> fenceTiles;
    std::vector<Node*> zone;
    std::vector<Cell> shiftingDirections;  // The sides whose pieces point in these directions move toward the house.
};

}  // namespace Tolvar::SDK
