#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

/// A rectangle on the ground that belongs to one navigation area. Heights are ignored.
struct NavBox {
    static constexpr int AreaCount = 16;
    static constexpr int NotWalkable = 1;

    Vec3 center, size;
    int area = 0;   // Areas outside [0, AreaCount) are not walkable.
    float yaw = 0;  // In degrees.
};

/// Selects where a query may go. It converts from an area mask.
struct NavFilter {
    static constexpr int AllAreas = -1;

    NavFilter(int areas = AllAreas, int agent = 0) : areaMask(areas), agentType(agent) {}

    int areaMask;   // Bit n allows area n.
    int agentType;  // Selects the surface.
};

/// The result of a path query. Reuse one to avoid allocations.
struct NavPath {
    enum class Status { None, Partial, Complete };

    float Length() const;

    Status status = Status::None;
    /// The corners, including both ends. A partial path ends as close to the destination as it can get.
    std::vector<Vec3> corners;
};

/// Queries on the navigation mesh of the enabled `NavSurface`. Without a mesh they find nothing. The mesh lies at a
/// height of 0, and the heights of the given points are ignored.
class Navigation {
public:
    /// How far the ends of a path may be from the mesh.
    static constexpr float SnapDistance = 1;

    /// Returns the point of the mesh that is nearest to `point`, if it is within `distance`.
    static std::optional<Vec3> Nearest(Vec3 point, float distance, NavFilter filter = {});
    /// Fills `path` and returns whether it is partial or complete.
    static bool FindPath(Vec3 from, Vec3 to, NavPath& path, NavFilter filter = {});
    /// Returns whether the straight line between two points stays on the mesh.
    static bool IsClear(Vec3 from, Vec3 to, NavFilter filter = {});
    /// Moves from `from` towards a nearby `to`, sliding along the mesh's edges, and returns where that ends.
    static std::optional<Vec3> Slide(Vec3 from, Vec3 to, NavFilter filter = {});
};

}  // namespace Engine
