/*
 * Turns boxes of ground and obstacles into a tiled Detour mesh. The constructor paints the ground
 * boxes into a grid of cells and lists every tile as outdated, but builds none. BuildTiles first
 * compares the obstacles with those it knew, then rebuilds outdated tiles, each from a copy of the
 * ground with the obstacles painted over it. Painting, tile windows and Recast share the same
 * origin and cell size, so a cell means the same place in all of them.
 */
#include "engine/navigation/NavMesh.h"

#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/Recast.h>

#include <algorithm>
#include <limits>
#include <tuple>

#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/navigation/NavObstacle.h"

namespace Engine {

namespace {

constexpr int TileCells = 32;
constexpr float TileSize = TileCells * NavMesh::CellSize;
constexpr int MostCellsPerSide = 2048;
constexpr int PolygonsPerTile = 1024, SearchNodes = 4096;
// Recast works in three dimensions. These describe one flat storey, in cells.
constexpr int Headroom = 3, Climb = 1;

// One counter serves all meshes, so a mesh that replaces another never repeats its version.
uint64_t NextMeshVersion() {
    static uint64_t versions = 0;
    return ++versions;
}

bool IsWalkable(int area) { return area >= 0 && area < NavBox::AreaCount && area != NavBox::NotWalkable; }

// A turned box gets the bounds of its outline: 2 by 2 units at 45 degrees take about 2.83 by 2.83.
Bounds Footprint(const NavBox& box) {
    const Bounds flat{{}, {box.size.x, 0, box.size.z}};
    if (box.yaw == 0) return {box.center, flat.size};
    return flat.Through(Matrix4::Placement(box.center, Quaternion::AxisAngle(Up, box.yaw), {1, 1, 1}));
}

// Sorting and the set difference in FollowObstacles must use this same order. Boxes that differ
// only in height count as equal, as the mesh is flat.
bool ComesBefore(const NavBox& a, const NavBox& b) {
    const auto key = [](const NavBox& box) {
        return std::tuple(box.center.x, box.center.z, box.size.x, box.size.z, box.yaw);
    };
    return key(a) < key(b);
}

/// Turns a square window of painted cells into polygons. Recast reserves area 0, so its areas are ours plus 1.
bool BuildPolygons(std::span<const uint8_t> cells, int side, Vec3 low, int radius, rcPolyMesh& polygons) {
    constexpr float Size = NavMesh::CellSize, OutlineError = 0.6f;
    const Vec3 high = low + Vec3{static_cast<float>(side) * Size, 1, static_cast<float>(side) * Size};
    const int margin = (side - TileCells) / 2;
    rcContext context(false);
    rcHeightfield field;
    if (!rcCreateHeightfield(&context, field, side, side, &low.x, &high.x, Size, Size)) return false;
    for (int i = 0; i < side * side; ++i) {
        const uint8_t area = cells[static_cast<size_t>(i)];
        // Cells that can't be walked on get no span and so become holes in the floor.
        if (IsWalkable(area)) rcAddSpan(&context, field, i % side, i / side, 0, 1, area + 1, Climb);
    }
    rcCompactHeightfield compact;
    rcContourSet contours;
    // Each stage needs the result of the one before, and the first failure ends the chain. Erosion
    // comes before the regions so that the polygons keep the agent's radius away from edges. The
    // margin takes part in the erosion but yields no polygons. A window without contours is a
    // success with no polygons.
    return rcBuildCompactHeightfield(&context, Headroom, Climb, field, compact) &&
           rcErodeWalkableArea(&context, radius, compact) && rcBuildRegionsMonotone(&context, compact, margin, 0, 0) &&
           rcBuildContours(&context, compact, OutlineError, 0, contours) &&
           (contours.nconts == 0 || rcBuildPolyMesh(&context, contours, DT_VERTS_PER_POLYGON, polygons));
}

bool AddTile(dtNavMesh& mesh, Cell tile, rcPolyMesh& polygons) {
    // Takes back the 1 added for Recast and gives each polygon the bit of its area: a stored 3
    // becomes area 2 with flag 4. This changes the polygons in place, so it must run only once.
    for (int i = 0; i < polygons.npolys; ++i) polygons.flags[i] = static_cast<uint16_t>(1 << --polygons.areas[i]);
    dtNavMeshCreateParams data{};
    data.verts = polygons.verts;
    data.vertCount = polygons.nverts;
    data.polys = polygons.polys;
    data.polyAreas = polygons.areas;
    data.polyFlags = polygons.flags;
    data.polyCount = polygons.npolys;
    data.nvp = polygons.nvp;
    data.tileX = tile.x;
    data.tileY = tile.y;
    rcVcopy(data.bmin, polygons.bmin);
    rcVcopy(data.bmax, polygons.bmax);
    data.cs = data.ch = NavMesh::CellSize;
    data.walkableHeight = Headroom * NavMesh::CellSize;
    data.walkableClimb = Climb * NavMesh::CellSize;

    unsigned char* bytes = nullptr;
    int byteCount = 0;
    if (!dtCreateNavMeshData(&data, &bytes, &byteCount)) return false;
    // On success the mesh owns the bytes and frees them with the tile; otherwise they are still
    // ours to free.
    if (dtStatusSucceed(mesh.addTile(bytes, byteCount, DT_TILE_FREE_DATA, 0, nullptr))) return true;
    dtFree(bytes);
    return false;
}

}  // namespace

NavMesh::NavMesh(std::span<const NavBox> boxes, Settings meshSettings)
    : settings(std::move(meshSettings)), version(NextMeshVersion()) {
    std::optional<Bounds> bounds;
    for (const NavBox& box : boxes) {
        if (IsWalkable(box.area)) bounds = bounds ? bounds->Including(Footprint(box)) : Footprint(box);
    }
    // Without walkable ground no Detour objects are created and no tile is listed.
    if (!bounds) return;
    // Recast puts the floor one cell above the origin.
    origin = {std::floor(bounds->Minimum().x), -CellSize, std::floor(bounds->Minimum().z)};
    const Vec3 extent = (bounds->Maximum() - origin) / CellSize;
    if (!(extent.x > 0 && extent.z > 0)) return;
    // Checked before the grid is allocated, which limits it to 2048 by 2048 bytes.
    if (std::max(extent.x, extent.z) > MostCellsPerSide) {
        Log::Error("The walkable ground is larger than {} units", MostCellsPerSide * CellSize);
        return;
    }
    size = {ToInt(std::ceil(extent.x)), ToInt(std::ceil(extent.z))};
    // Rounds up, so 70 cells need 3 tiles.
    tiles = {(size.x + TileCells - 1) / TileCells, (size.y + TileCells - 1) / TileCells};
    ground.assign(static_cast<size_t>(size.x) * static_cast<size_t>(size.y), NavBox::NotWalkable);
    // Where boxes overlap, the later one wins.
    for (const NavBox& box : boxes) Paint(box, {{}, size}, ground);
    for (int i = 0; i < tiles.x * tiles.y; ++i) outdated.push_back({i % tiles.x, i / tiles.x});

    const dtNavMeshParams layout{
        {origin.x, origin.y, origin.z}, TileSize, TileSize, tiles.x * tiles.y, PolygonsPerTile};
    mesh = std::make_unique<dtNavMesh>();
    query = std::make_unique<dtNavMeshQuery>();
    if (dtStatusFailed(mesh->init(&layout)) || dtStatusFailed(query->init(mesh.get(), SearchNodes))) {
        throw std::runtime_error("The navigation mesh could not be created");
    }
}

NavMesh::~NavMesh() = default;

float NavMesh::Cost(int area) const {
    // Detour estimates the rest of a way by its plain length, which would be too high if ground
    // could cost less than 1.
    return area < std::ssize(settings.areaCosts) ? std::max(settings.areaCosts[static_cast<size_t>(area)], 1.0f) : 1;
}

// Painting ------------------------------------------------------------------------------------------------------------

NavMesh::Cells NavMesh::CellsUnder(const NavBox& box) const {
    const auto nearestCorner = [&](Vec3 point) {
        const Vec3 cell = (point - origin) / CellSize;
        // Rounds to the nearest cell border, so a cell belongs to an unturned box if its middle
        // does: 2.4 to 5.6 gives 2 and 6, that is cells 2 to 5. The upper corner is exclusive.
        return Cell{ToInt(Clamp(cell.x + 0.5f, 0, static_cast<float>(size.x))),
                    ToInt(Clamp(cell.z + 0.5f, 0, static_cast<float>(size.y)))};
    };
    const Bounds footprint = Footprint(box);
    return {nearestCorner(footprint.Minimum()), nearestCorner(footprint.Maximum())};
}

void NavMesh::Paint(const NavBox& box, const Cells& window, std::span<uint8_t> target) const {
    const Cells under = CellsUnder(box);
    const auto isInside = [&](int x, int y) {
        const Vec3 middle = origin + Vec3{static_cast<float>(x) + 0.5f, 0, static_cast<float>(y) + 0.5f} * CellSize;
        // Turns the middle of the cell back into the box's own axes, where a plain comparison with
        // half the size will do.
        const Vec3 local = Quaternion::AxisAngle(Up, -box.yaw) * (middle - box.center);
        return std::abs(local.x) <= box.size.x / 2 && std::abs(local.z) <= box.size.z / 2;
    };
    const auto area = static_cast<uint8_t>(IsWalkable(box.area) ? box.area : NavBox::NotWalkable);
    const int width = window.high.x - window.low.x;
    for (int y = std::max(under.low.y, window.low.y); y < std::min(under.high.y, window.high.y); ++y) {
        for (int x = std::max(under.low.x, window.low.x); x < std::min(under.high.x, window.high.x); ++x) {
            if (box.yaw != 0 && !isInside(x, y)) continue;
            // The target holds only the window, row by row. In a window 42 wide that starts at
            // (-5, -5), cell (0, 0) has index 5 * 42 + 5 = 215.
            target[static_cast<size_t>((y - window.low.y) * width + x - window.low.x)] = area;
        }
    }
}

// Tiles ---------------------------------------------------------------------------------------------------------------

int NavMesh::RadiusInCells() const { return ToInt(std::ceil(Clamp(settings.agentRadius, 0, TileSize) / CellSize)); }

// The window may reach beyond the map. With a radius of 2 cells the margin is 5, and tile (0, 0)
// spans -5 to 37.
NavMesh::Cells NavMesh::WindowOf(Cell tile) const {
    const int margin = RadiusInCells() + 3;  // Recast's rule for tiles whose edges must match.
    const Cell low{tile.x * TileCells - margin, tile.y * TileCells - margin};
    return {low, low + Cell{TileCells + 2 * margin, TileCells + 2 * margin}};
}

bool NavMesh::BuildTiles(int most) {
    FollowObstacles();
    for (; most > 0 && !outdated.empty(); --most) {
        BuildTile(outdated.back());
        outdated.pop_back();
        // Paths found before this tile was built now count as outdated.
        version = NextMeshVersion();
    }
    // Stays set once the whole mesh has been built. Later changes then wait for BuildTiles, and
    // Detour returns the query without building them first.
    isComplete |= outdated.empty();
    return outdated.empty();
}

const dtNavMeshQuery* NavMesh::Detour() {
    if (!isComplete) BuildTiles(std::numeric_limits<int>::max());
    return query.get();
}

void NavMesh::FollowObstacles() {
    const uint64_t current = NavObstacle::Version();
    if (std::exchange(obstaclesVersion, current) == current) return;
    std::vector<NavBox> now = NavObstacle::Boxes(), changed;
    std::ranges::sort(now, ComesBefore);
    // Leaves the boxes that were added or removed. A moved obstacle appears twice, so the tiles at
    // both its old and new place are rebuilt.
    std::ranges::set_symmetric_difference(obstacles, now, std::back_inserter(changed), ComesBefore);
    obstacles = std::move(now);

    const int margin = -WindowOf({}).low.x;
    for (const NavBox& box : changed) {
        const Cells under = CellsUnder(box);
        // A tile is affected if its window, not just its own area, touches the box. With a margin
        // of 5, a box on cells 33 and 34 gives 28 to 39, so tile 0 is rebuilt as well as tile 1.
        const Cell first = under.low - Cell{margin, margin}, last = under.high + Cell{margin - 1, margin - 1};
        for (int y = std::max(first.y / TileCells, 0); y <= std::min(last.y / TileCells, tiles.y - 1); ++y) {
            for (int x = std::max(first.x / TileCells, 0); x <= std::min(last.x / TileCells, tiles.x - 1); ++x) {
                if (std::ranges::find(outdated, Cell{x, y}) == outdated.end()) outdated.push_back({x, y});
            }
        }
    }
}

void NavMesh::BuildTile(Cell tile) {
    const Cells window = WindowOf(tile);
    const int side = window.high.x - window.low.x;
    std::vector<uint8_t> cells(static_cast<size_t>(side * side), NavBox::NotWalkable);
    const int left = std::max(window.low.x, 0), right = std::min(window.high.x, size.x);
    for (int y = std::max(window.low.y, 0); y < std::min(window.high.y, size.y); ++y) {
        std::copy_n(ground.begin() + y * size.x + left, right - left,
                    cells.begin() + (y - window.low.y) * side + left - window.low.x);
    }
    // Only the copy is painted, so the ground reappears when an obstacle goes away.
    for (const NavBox& obstacle : obstacles) Paint(obstacle, window, cells);

    // The old tile has to go first, because Detour accepts no second tile in the same place. If
    // the new one turns out empty, the place is left without polygons.
    mesh->removeTile(mesh->getTileRefAt(tile.x, tile.y, 0), nullptr, nullptr);
    const Vec3 low = origin + Vec3{static_cast<float>(window.low.x), 0, static_cast<float>(window.low.y)} * CellSize;
    rcPolyMesh polygons;
    if (!BuildPolygons(cells, side, low, RadiusInCells(), polygons) ||
        (polygons.npolys > 0 && !AddTile(*mesh, tile, polygons))) {
        // The caller still takes the tile off its list, so it is tried again only after an
        // obstacle changes nearby.
        Log::Error("The navigation mesh could not be built at ({}, {})", low.x, low.z);
    }
}

}  // namespace Engine
