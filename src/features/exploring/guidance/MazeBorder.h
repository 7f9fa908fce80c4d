#pragma once

#include <vector>

#include "engine/tiles/Cells.h"
#include "world/map/Node.h"
#include "world/navigation/NavMeshCollector.h"

namespace Tolvar::SDK {

/// The fixed walls of an expedition. It tags their cells on the map and cuts their boxes out of the navigation mesh.
class MazeBorder final : public NavMeshCollector {
public:
    static void Describe(TypeBuilder<MazeBorder>& type);

    /// Returns the cells as offsets from the one that contains the point (0.5, 0, 0.5).
    const std::vector<Cell>& Nodes() const { return nodes; }
    /// Returns the boxes in world units along x and z.
    const std::vector<CellRect>& Rects() const { return rects; }
    /// Returns those of the cells that lie on the map, each once.
    std::vector<Node*> MapNodes() const;

    /// Returns whether `view` can build the look of a border.
    static bool IsBorderView(const Component& view);

    void ApplyObstacles();
    void Collect(const NavSurface& surface, std::vector<NavBox>& sources) override;

    void OnCreate() override;

private:
    std::vector<Cell> nodes;
    std::vector<CellRect> rects;
    Node::Tag mapTag = Node::Tag::Border;
};

/// The base of components with which design tools build the look of a border.
class MazeBorderView : public Component {
public:
    virtual void Generate(const MazeBorder& border) = 0;
};

}  // namespace Tolvar::SDK
