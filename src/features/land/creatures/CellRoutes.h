#pragma once

#include <functional>
#include <vector>

#include "core/Core.h"
#include "engine/objects/ReusedList.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

/// The shortest routes over the map's cells from one point. It serves creatures on closed land, which the navigation
/// mesh doesn't cover.
class CellRoutes {
public:
    using Filter = std::function<bool(const Node&)>;

    /// Finds the cells that can be reached from `start` by entering only cells that are walkable, free of objects and
    /// accepted by `filter`.
    CellRoutes(Vec3 start, Filter filter);

    bool Reaches(const Node& goal) const;
    /// Returns the corners of the route to a reachable cell, the last one first. Straight lines between them stay on
    /// cells that may be entered.
    std::vector<Vec3> To(const Node& goal) const;

private:
    bool CanEnter(const Node* node) const;
    bool IsClear(Vec3 from, Vec3 to) const;

    Vec3 start;
    Filter filter;
    ReusedList<const Node*> previous;  // by grid index; the start cell names itself, and unreached cells are null
};

}  // namespace Tolvar::SDK
