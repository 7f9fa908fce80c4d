#pragma once

#include <optional>
#include <span>
#include <unordered_map>

#include "engine/tiles/TileGrid.h"
#include "engine/tiles/TilePainting.h"

namespace Engine {

/// A tile for a cell, with the colour and the transform that the cell is to have whatever the tile's lock flags say.
struct TileChange {
    Cell3 position;
    Ref<TileBase> tile;
    Color color = {};
    Matrix4 transform = {};
};

/// An unbounded grid of tiles on any number of layers. A `TilemapRenderer` on the same object draws it.
///
/// Every write refreshes the changed cells and the tiles that look at them before it returns. The objects of tiles are
/// spawned when the tile map starts, and from then on by the write itself.
class Tilemap final : public Component {
public:
    static void Describe(TypeBuilder<Tilemap>& type);

    // Tiles -----------------------------------------------------------------------------------------------------------

    /// Returns null for an empty cell.
    TileBase* GetTile(Cell3 position) const;
    bool HasTile(Cell3 position) const { return GetTile(position) != nullptr; }
    /// Puts `tile` into a cell, or empties the cell when it is none. A different tile resets the cell's colour,
    /// transform and flags.
    void SetTile(Cell3 position, Ref<TileBase> tile);
    void SetTile(const TileChange& change) { SetTiles({&change, 1}); }
    void SetTiles(std::span<const TileChange> changes);
    /// Returns the tiles of `area` in block order, see `CellBox::CellAt`.
    std::vector<Ref<TileBase>> GetTilesBlock(const CellBox& area) const;
    /// Writes `tiles` in block order. Cells of `area` beyond the end of the list stay as they are.
    void SetTilesBlock(const CellBox& area, std::span<const Ref<TileBase>> tiles);
    void ClearAllTiles();
    /// Asks the tile of a cell for its look again.
    void RefreshTile(Cell3 position);
    void RefreshAllTiles();

    /// A box that holds all tiles. It grows with the tiles, and shrinks only on request.
    const CellBox& CellBounds() const { return bounds; }
    void CompressBounds();
    void SetCellBounds(const CellBox& box) { bounds = box; }

    // The look of a cell. An empty cell has the default `TileData` and ignores all changes. ---------------------------

    const TileData& GetData(Cell3 position) const;
    Ref<Sprite> GetSprite(Cell3 position) const { return GetData(position).sprite; }
    Color GetColor(Cell3 position) const { return GetData(position).color; }
    const Matrix4& GetTransform(Cell3 position) const { return GetData(position).transform; }
    TileFlags GetTileFlags(Cell3 position) const { return GetData(position).flags; }
    /// The colour stays through refreshes. Does nothing while the cell has `LockColor`.
    void SetColor(Cell3 position, Color newColor);
    /// The transform stays through refreshes until the cell has `LockTransform`. Does nothing while it has.
    void SetTransform(Cell3 position, const Matrix4& transform);
    /// Replaces the flags that the tile gives this cell.
    void SetTileFlags(Cell3 position, TileFlags flags);
    /// The object that the cell's tile has spawned, if it still exists.
    Ref<SceneObject> GetSpawnedObject(Cell3 position) const;

    // Spaces ----------------------------------------------------------------------------------------------------------

    const TileGrid& LayoutGrid() const { return grid; }
    void SetLayoutGrid(const TileGrid& newGrid);
    /// Returns the lowest corner of a cell.
    Vec3 CellToLocal(Cell3 position) const;
    Vec3 CellToWorld(Cell3 position) const { return GetObject().ToWorld().Point(CellToLocal(position)); }
    Cell3 LocalToCell(Vec3 point) const { return grid.LocalToCell(point); }
    Cell3 WorldToCell(Vec3 point) const { return LocalToCell(GetObject().ToLocal().Point(point)); }
    /// Returns the local point of a cell on which the pivot of its sprite and its spawned object stand.
    Vec3 AnchorOf(Cell3 position) const;
    /// Turns sprites from the x-y plane into the space of the tile map. By default it lays them on the ground.
    Quaternion Orientation() const { return orientation; }
    void SetOrientation(Vec3 degrees);

    // The whole map ---------------------------------------------------------------------------------------------------

    /// Multiplies the colours of all cells.
    Color GetColor() const { return color; }
    void SetColor(Color newColor) { color = newColor; }
    /// In frames per second.
    float AnimationFrameRate() const { return animationFrameRate; }
    /// Takes the grid, anchor, orientation, colour and frame rate of `source`, but none of its tiles.
    void CopySettings(const Tilemap& source);

    /// The cells that have a tile, in no particular order.
    std::vector<Cell3> UsedCells() const;
    /// Grows with every change of what is drawn.
    uint64_t Version() const { return version; }
    /// Grows only when a cell is filled or emptied.
    uint64_t CellsVersion() const { return cellsVersion; }

    void OnFilled() override { SetOrientation(orientationAngles); }
    void OnCreate() override;
    void OnStart() override;

private:
    struct Slot {
        Ref<TileBase> tile;
        TileData data;
        std::optional<TileFlags> ownFlags;
        bool hasOwnColor = false, hasOwnTransform = false;
        bool isStale = false;  // it is listed in `stale`
        Ref<Template> spawnedFrom;
        Ref<SceneObject> spawned;
    };

    Slot* FindSlot(Cell3 position);
    /// Runs `write`, then refreshes once each cell that it has made stale.
    void Edit(const std::function<void()>& write);
    void Put(Cell3 position, TileBase* tile);
    void MarkStale(Cell3 position, Slot& slot);
    void MarkWatchersStale(Cell3 changed);
    void Evaluate(Cell3 position, Slot& slot);
    void SpawnObjects();

    TileGrid grid;
    Vec3 tileAnchor{0.5f, 0.5f, 0};    // in shares of a cell
    Vec3 orientationAngles{90, 0, 0};  // Euler angles in degrees
    Quaternion orientation = Quaternion::Euler(orientationAngles);
    Color color;
    float animationFrameRate = 1;
    Ref<TilePainting> painting;
    std::vector<TileLayer> layers;  // painted when the component is created

    std::unordered_map<Cell3, Slot> slots;
    CellBox bounds;
    int reach = TileBase::NoReach;  // the longest of all tiles that have been put here
    std::vector<Cell3> stale, toSpawn;
    bool isEditing = false, hasStarted = false;
    uint64_t version = 1, cellsVersion = 1;
};

}  // namespace Engine
