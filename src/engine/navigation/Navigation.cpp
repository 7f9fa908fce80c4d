/*
 * Answers path, walkability and sliding queries with Detour on the live mesh. Each call builds a
 * Query, which picks the mesh and the allowed areas, then uses Find to snap points to polygons
 * that Detour can start from. Given heights are replaced by 0, and returned points are flattened
 * too. When Find returns nothing, the call ends there.
 */
#include "engine/navigation/Navigation.h"

#include <recastnavigation/DetourNavMeshQuery.h>

#include <array>

#include "engine/navigation/NavSurface.h"

namespace Engine {

namespace {

// A route cut short by either limit is reported as partial.
constexpr int MostPolygons = 1024, MostCorners = 256;

/// A query on the live mesh with one filter.
class Query {
public:
    /// A point and the polygon that contains it.
    struct Spot {
        dtPolyRef polygon = 0;
        Vec3 point;
    };

    // Without a mesh `detour` stays null and Find returns nothing, so callers must test the spot
    // before they use `detour`.
    explicit Query(NavFilter wanted) {
        NavMesh* const mesh = NavSurface::LiveMesh(wanted.agentType);
        if (mesh == nullptr) return;
        detour = mesh->Detour();
        // The mask -1 becomes 16 set bits, one for each area.
        filter.setIncludeFlags(static_cast<uint16_t>(wanted.areaMask));
        for (int area = 0; area < NavBox::AreaCount; ++area) filter.setAreaCost(area, mesh->Cost(area));
    }

    /// Searches in growing squares, because most points are on the mesh or close to it.
    std::optional<Spot> Find(Vec3 point, float distance) const {
        // Negating the comparison also turns away a distance that isn't a number.
        if (detour == nullptr || !std::isfinite(point.x + point.z) || !(distance >= 0)) return std::nullopt;
        constexpr float Tolerance = 1e-3f, Farthest = 1024;
        distance = std::min(distance, Farthest) + Tolerance;
        point.y = 0;
        // For a distance of 1 the reach is 0.1, then 0.4, then 1.001. The tolerance lets a
        // distance of 0 still match.
        for (float reach = std::min(distance, 0.1f);; reach = std::min(reach * 4, distance)) {
            const Vec3 extent{reach, 1, reach};
            Spot spot;
            detour->findNearestPoly(&point.x, &extent.x, &filter, &spot.polygon, &spot.point.x);
            spot.point.y = 0;
            // The square's corners are farther away than `reach`, and a nearer polygon may lie
            // just outside its sides, so a hit counts only within the circle.
            if (spot.polygon != 0 && Distance(spot.point, point) <= reach) return spot;
            if (reach >= distance) return std::nullopt;
        }
    }

    const dtNavMeshQuery* detour = nullptr;
    dtQueryFilter filter;
};

}  // namespace

float NavPath::Length() const {
    float length = 0;
    for (size_t i = 1; i < corners.size(); ++i) length += Distance(corners[i - 1], corners[i]);
    return length;
}

std::optional<Vec3> Navigation::Nearest(Vec3 point, float distance, NavFilter filter) {
    const auto spot = Query(filter).Find(point, distance);
    return spot ? std::optional(spot->point) : std::nullopt;
}

bool Navigation::FindPath(Vec3 from, Vec3 to, NavPath& path, NavFilter filter) {
    path.status = NavPath::Status::None;
    path.corners.clear();
    const Query query(filter);
    const auto start = query.Find(from, SnapDistance), end = query.Find(to, SnapDistance);
    if (!start || !end) return false;

    // Shared by the calls, so path queries must run one at a time.
    static std::array<dtPolyRef, MostPolygons> polygons;
    int polygonCount = 0;
    query.detour->findPath(start->polygon, end->polygon, &start->point.x, &end->point.x, &query.filter, polygons.data(),
                           &polygonCount, MostPolygons);
    if (polygonCount == 0) return false;

    // Detour clamps the end to the last polygon, which makes a partial path end at the obstacle.
    static std::array<Vec3, MostCorners> corners;
    int cornerCount = 0;
    query.detour->findStraightPath(&start->point.x, &end->point.x, polygons.data(), polygonCount, &corners[0].x,
                                   nullptr, nullptr, &cornerCount, MostCorners);
    if (cornerCount == 0) return false;
    path.corners.assign(corners.begin(), corners.begin() + cornerCount);
    for (Vec3& corner : path.corners) corner.y = 0;
    // Exactly 256 corners count as cut off, because a full buffer doesn't show whether more were
    // to come.
    const bool arrives = polygons[static_cast<size_t>(polygonCount - 1)] == end->polygon && cornerCount < MostCorners;
    path.status = arrives ? NavPath::Status::Complete : NavPath::Status::Partial;
    return true;
}

bool Navigation::IsClear(Vec3 from, Vec3 to, NavFilter filter) {
    const Query query(filter);
    // A distance of 0 leaves only the tolerance, so a start off the mesh makes the line unclear
    // instead of being snapped.
    const auto start = query.Find(from, 0);
    if (!start) return false;
    to.y = 0;
    dtRaycastHit hit{};
    query.detour->raycast(start->polygon, &start->point.x, &to.x, &query.filter, 0, &hit);
    // Detour gives the share of the line covered before a wall, or a huge number if there is none.
    return hit.t >= 0.999f;  // The end may lie exactly on an edge.
}

std::optional<Vec3> Navigation::Slide(Vec3 from, Vec3 to, NavFilter filter) {
    const Query query(filter);
    const auto start = query.Find(from, SnapDistance);
    if (!start) return std::nullopt;
    to.y = 0;
    std::array<dtPolyRef, 16> visited{};
    int visitedCount = 0;
    Vec3 end = start->point;
    query.detour->moveAlongSurface(start->polygon, &start->point.x, &to.x, &query.filter, &end.x, visited.data(),
                                   &visitedCount, visited.size());
    return Vec3{end.x, 0, end.z};
}

}  // namespace Engine
