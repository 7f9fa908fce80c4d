#pragma once

#include <optional>
#include <span>
#include <unordered_set>

#include "engine/scene/SceneObject.h"
#include "engine/tiles/Cells.h"
#include "land/locking/NodeFlags.h"

namespace Engine {
class TileBase;
class Tilemap;
}  // namespace Engine

namespace Tolvar::SDK {

/// Paints tiles such as fog on the map's cells, depending on their flags in a lock grid. Subclasses name the grid.
class LockOverlay : public Component {
public:
    /// One layer of the overlay, and the tile that is painted on it.
    struct TilemapReference {
        static void Describe(TypeBuilder<TilemapReference>& type);

        Ref<Engine::Tilemap> Tilemap;
        Ref<TileBase> Tile;
    };
    enum class FlagUsage { Any, NeedTrue, NeedFalse };
    enum class CombineMode { Or, And, Xor, Nor, Nand, Nxor };

    /// Places and erases the tiles. This base class does both at once.
    class ModificationHandle : public Counted {
    public:
        static void Describe(TypeBuilder<ModificationHandle>& type);

        virtual void Init() {}
        virtual void DeInit() {}
        virtual void TilePlace(Cell position, bool animated);
        virtual void TileErase(Cell position, bool animated);

        Ref<LockOverlay> Owner;

    protected:
        std::span<const TilemapReference> GetTilemaps() const { return Owner->tilemaps; }
        /// These change the cell on every layer.
        void TileSet(Cell3 cell, const Ref<TileBase>& tile) const;
        void AlphaSet(Cell3 cell, float alpha) const;
    };

    static void Describe(TypeBuilder<LockOverlay>& type);

    void TilePlace(Cell position, bool animated) { handle->TilePlace(position, animated); }
    void TileErase(Cell position, bool animated) { handle->TileErase(position, animated); }
    /// Applies changed settings and repaints all cells.
    void OnRulesChanged();

    void OnCreate() override { MakeGotTileMethod(); }
    void OnStart() override;
    void OnDestroy() override;

protected:
    /// The cells that the overlays of one class leave empty. An entry ends when its key dies.
    class IgnoredAreas {
    public:
        /// These also update `overlay`, if there is one that is painting.
        void Add(std::span<const Cell> positions, const Ref<const Tracked>& key, bool animated, LockOverlay* overlay);
        void Remove(const Ref<const Tracked>& key, bool animated, LockOverlay* overlay);
        bool Contains(Cell position) const;

    private:
        struct IgnoredArea {
            Ref<const Tracked> Key;
            std::unordered_set<Cell3> Nodes;
        };

        /// Removes the entry of `key` and returns its cells.
        std::unordered_set<Cell3> Take(const Ref<const Tracked>& key);

        std::vector<IgnoredArea> areas;
    };

    /// Returns a cell's flags, or nothing if the grid has no such cell.
    virtual std::optional<NodeFlags> FlagsAt(Cell position) const = 0;
    virtual const IgnoredAreas& Ignored() const = 0;
    /// Called when the map has built its cells. Overrides must call the base.
    virtual void InitGrid();

    /// Paints all cells, and from then on follows `OnStatusChanged`.
    void Init();
    void DeInit() { isPainting = false; }
    void OnStatusChanged(const NodeFlagsChange& change);

private:
    void MakeGotTileMethod();
    bool GotTile(Cell position) const;
    void ResetTiles();
    void RestoreTiles(const std::unordered_set<Cell3>& cells, bool animated);

    std::vector<TilemapReference> tilemaps;
    Shared<ModificationHandle> handle;  // By default, tiles change at once.
    bool noTilesOnBlocked = true;
    FlagUsage availableFlag = FlagUsage::Any, visibleFlag = FlagUsage::NeedTrue;
    CombineMode combineFlag = CombineMode::And;

    std::array<bool, 4> gotTile{};  // whether the rule wants a tile, for each value of NodeFlags
    bool isPainting = false;
};

}  // namespace Tolvar::SDK
