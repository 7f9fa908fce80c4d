#pragma once

#include "land/locking/MapLocking.h"
#include "world/tiles/ExTilemap.h"

namespace Tolvar::SDK {

/// Opens fixed groups of cells whenever the lock grid has been initialised. Disabling it undoes nothing.
class MapUnlocker final : public Component {
public:
    /// `RemoveTiles` keeps the `AreaTilemap` off the cells.
    enum class ClearFlags { None = 0, Available = 1, Visible = 2, RemoveTiles = 4, VisibleWithoutTiles = 6 };

    /// Lists the cells of a group.
    class NodeProvider : public Counted {
    public:
        static void Describe(TypeBuilder<NodeProvider>& type);

        virtual std::vector<Cell> GetNodes(const SceneObject& unlocker) const = 0;
    };

    /// A rectangle around the unlocker.
    class RectProvider final : public NodeProvider {
    public:
        static void Describe(TypeBuilder<RectProvider>& type);

        CellRect GetBounds(const SceneObject& unlocker) const;
        std::vector<Cell> GetNodes(const SceneObject& unlocker) const override;

    private:
        Vec2 size{10, 10};
    };

    class ListProvider final : public NodeProvider {
    public:
        static void Describe(TypeBuilder<ListProvider>& type);

        std::vector<Cell> GetNodes(const SceneObject&) const override { return nodes; }

    private:
        std::vector<Cell> nodes;
    };

    class Group final : public Counted {
    public:
        static void Describe(TypeBuilder<Group>& type);

        /// Gives the cells their flags. `isEnabled` only decides whether the overlay leaves them out.
        void SetEnabled(const SceneObject& unlocker, bool isEnabled);

    private:
        Shared<NodeProvider> provider = MakeShared<RectProvider>();
        ClearFlags flags = ClearFlags::VisibleWithoutTiles;
    };

    static void Describe(TypeBuilder<MapUnlocker>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void Init();
    Routine<> InitDelayed();

    std::vector<Shared<Group>> groups;
};

/// Gives listed cells extra flags when the reveal looks at them, so that a group such as a ruin appears as a whole.
class GroupedUnlocking final : public MapLocking::UnlockingHandle {
public:
    static void Describe(TypeBuilder<GroupedUnlocking>& type);

    NodeFlags GetNodeFlags(Cell position, NodeFlags flagsBase) override;

private:
    std::vector<Cell> groupedVisibilityTiles, groupedAvailableTiles;

    std::unordered_map<Cell3, NodeFlags> cachedFlags;  // built on first use
};

/// Runs its rules for as long as the lock grid is initialised.
class VisibilityLocker final : public Component {
public:
    class Handle : public Counted {
    public:
        static void Describe(TypeBuilder<Handle>& type);

        virtual void Init() = 0;
        virtual void DeInit() = 0;
    };

    /// Shows the tiles of a decorative tile map only above visible cells. `GroupedTiles` is the distance, in tiles,
    /// around a visible cell that appears with it.
    class Tileset final : public Handle {
    public:
        static void Describe(TypeBuilder<Tileset>& type);

        void Init() override;
        void DeInit() override;

    private:
        void OnChanged(const NodeFlagsChange& change);
        void SetAlpha(Cell3 tile, float alpha) const;

        Ref<Tilemap> target;
        int groupedTiles = 0;
    };

    static void Describe(TypeBuilder<VisibilityLocker>& type);

    void OnCreate() override;
    void OnDestroy() override { DeInit(); }

private:
    void Init();
    void DeInit();

    std::vector<Shared<Handle>> rules;

    bool isInitialized = false;
};

}  // namespace Tolvar::SDK
