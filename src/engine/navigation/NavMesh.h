#pragma once

#include <array>
#include <memory>
#include <span>

#include "engine/navigation/Navigation.h"
#include "engine/objects/Shared.h"

class dtNavMesh;
class dtNavMeshQuery;

namespace Engine {

/// The walkable polygons of a flat ground. Boxes are painted onto a fine grid, and Recast turns the grid into polygons
/// tile by tile, so that the work can be spread over frames and an obstacle affects only the tiles under it.
class NavMesh final : public Counted {
public:
    static constexpr float CellSize = 0.25f;

    struct Settings {
        float agentRadius = 0.25f;          // The distance that the mesh keeps from everything that isn't walkable.
        std::vector<float> areaCosts = {};  // The cost per unit of length, by area; at least 1.
    };

    /// Paints `boxes` in order, so that later ones win. There are no polygons until `BuildTiles` is called.
    NavMesh(std::span<const NavBox> boxes, Settings meshSettings);
    ~NavMesh() override;

    /// Cuts the enabled `NavObstacle`s out of the mesh and builds at most `most` tiles that are out of date. Returns
    /// whether all tiles are up to date afterwards.
    bool BuildTiles(int most);

    /// Returns a number that changes whenever the polygons do. No two meshes share a number.
    uint64_t Version() const { return version; }
    float Cost(int area) const;
    /// Returns null if nothing is walkable. Tiles that have never been built are built first.
    const dtNavMeshQuery* Detour();

private:
    /// A rectangle of grid cells; `high` is exclusive.
    struct Cells {
        Cell low, high;
    };

    Cells CellsUnder(const NavBox& box) const;
    /// Sets the cells of `window` whose centres lie in `box`. `target` holds the window's cells row by row.
    void Paint(const NavBox& box, const Cells& window, std::span<uint8_t> target) const;
    int RadiusInCells() const;
    /// Returns the cells that decide the polygons of a tile: its own and a margin.
    Cells WindowOf(Cell tile) const;
    void FollowObstacles();
    void BuildTile(Cell tile);

    Settings settings;
    Vec3 origin;
    Cell size, tiles;             // The numbers of cells and of tiles.
    std::vector<uint8_t> ground;  // The area of each cell, without obstacles.
    std::vector<NavBox> obstacles;
    uint64_t obstaclesVersion = 0, version = 0;
    std::vector<Cell> outdated;
    bool isComplete = false;  // Each tile has been built at least once.

    std::unique_ptr<dtNavMesh> mesh;
    std::unique_ptr<dtNavMeshQuery> query;
};

}  // namespace Engine
