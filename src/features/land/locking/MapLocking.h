#pragma once

#include <array>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "engine/tiles/Cells.h"
#include "land/locking/NodeFlags.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

class Player;

/// Records how far the player has opened a fogged map, with one cell for each cell of the `Map`.
///
/// Nothing is saved. After every profile load, a flood called the reveal spreads from the start point through all cells
/// that aren't obstacles. When an obstacle goes away, another reveal rolls through the freed cells ring by ring.
class MapLocking final : public Component {
public:
    static void Describe(TypeBuilder<MapLocking>& type);

    using NodeFlags = SDK::NodeFlags;
    /// Each flag is a layer, and an obstacle blocks each layer separately.
    static constexpr int NodeFlagsLayers = 2;
    static constexpr std::array MaskByLayer{NodeFlags::Available, NodeFlags::Visible};
    static constexpr std::array<Cell, 4> DirOffsets{{{-1, 0}, {1, 0}, {0, 1}, {0, -1}}};
    /// Returns the layers of `flags`, the higher one first.
    static std::span<const size_t> GetMaskIndexes(NodeFlags flags);

    /// One cell. Other classes get it as a constant.
    class Node {
    public:
        /// An object on the cell.
        struct ObjectData {
            Ref<Tracked> Object;
            float Fill = 0;                 // the share of the cell that it covers
            bool IsObjectContainer = true;  // false if it barely touches the cell
            NodeFlags Obstacles = NodeFlags::None;
        };

        int Index = 0;
        SDK::Node* MapNode = nullptr;
        NodeFlags Flags = NodeFlags::None;
        /// The layers in which the reveal has opened the cell. An obstacle may have `Flags` without being open.
        NodeFlags IsUnlocked = NodeFlags::None;
        /// The layers that the ground itself blocks.
        NodeFlags ObstacleFlags = NodeFlags::None;
        Rectangle WorldBounds;

        bool IsAvailable() const { return HasAll(Flags, NodeFlags::Available); }
        bool IsVisible() const { return HasAll(Flags, NodeFlags::Visible); }
        /// Returns how much of the cell obstacle objects cover, in the most covered of these layers.
        float GetFill(NodeFlags layers) const;
        float GetFill(size_t layer) const { return fill.at(layer); }
        /// Counts the objects that block one of these layers. `All` counts every object.
        int GetObjectCount(NodeFlags obstacleFilter = NodeFlags::All) const;
        /// These leave out objects that barely touch the cell.
        std::vector<ObjectData> EnumerateObjectData(std::optional<NodeFlags> obstacleFilter = {}) const;
        std::vector<Ref<Tracked>> EnumerateObjects() const;
        std::vector<Ref<Tracked>> EnumerateObjects(NodeFlags obstacleFilter) const;

    private:
        friend class MapLocking;

        void ObjectAdd(const ObjectData& entry);
        void ObjectRemove(const Tracked& object);

        std::vector<ObjectData> objects;
        std::array<float, NodeFlagsLayers> fill{};
        Event<NodeFlags, NodeFlags> OnFlagsChanged;
    };
    using INode = const Node;

    // Strategies that the scene chooses -------------------------------------------------------------------------------

    /// Decides which layers the ground of each cell blocks.
    class Mask : public Counted {
    public:
        static void Describe(TypeBuilder<Mask>& type);

        virtual void Init() {}
        virtual void DeInit() {}
        virtual NodeFlags GetObstacleMask(const SDK::Node& node) const = 0;

        Ref<MapLocking> Owner;
    };

    /// Changes the flags that the reveal passes into a cell.
    class UnlockingHandle : public Counted {
    public:
        static void Describe(TypeBuilder<UnlockingHandle>& type);

        virtual void Init() {}
        virtual void DeInit() {}
        virtual NodeFlags GetNodeFlags(Cell position, NodeFlags flagsBase) = 0;
    };

    struct ObjectHandleResult {
        Engine::Bounds Bounds;
        NodeFlags ObstacleFlags = NodeFlags::None;
    };

    /// Registers one kind of map object on the grid and applies the reveal to it. Derive from `ObjectHandleOf`.
    class ObjectHandle : public Counted {
    public:
        static void Describe(TypeBuilder<ObjectHandle>& type);

        /// Called once for each profile load, before the first reveal. Register the existing objects here.
        virtual void Init(Player&) {}
        virtual void DeInit() {}
        virtual bool IsTarget(Tracked& object) const = 0;
        virtual bool CanAddObject(Tracked& object) const = 0;
        virtual ObjectHandleResult OnAddObject(Tracked& object) = 0;
        virtual void OnRemoveObject(Tracked& object) = 0;
        /// Grants `flags` if `add` is set, and otherwise sets exactly these. Returns whether it knew the object.
        virtual bool SetObjectFlags(Tracked& object, NodeFlags flags, bool add) = 0;

        const Ref<MapLocking>& Owner() const { return owner; }

    private:
        friend class MapLocking;

        Ref<MapLocking> owner;
    };

    /// A handle for the objects of class T.
    template<class T>
    class ObjectHandleOf : public ObjectHandle {
    public:
        virtual bool CanAdd(T&) const { return true; }
        virtual ObjectHandleResult OnAdd(T& object) = 0;
        virtual void OnRemove(T&) {}
        virtual bool SetFlags(T& object, NodeFlags flags, bool add) = 0;

        void Add(T& object) { Owner()->ObjectAdd(object); }
        /// Adds an object that appears during play. Adding locks it until a reveal reaches it, and none will come to
        /// land that is already open, so it also takes the flags of its cells.
        void AddToRevealed(T& object) {
            Add(object);
            for (const int index : Owner()->GetObjectNodes(object))
                SetFlags(object, Owner()->GetAllNodes()[index].Flags, true);
        }
        void Remove(T& object) { Owner()->ObjectRemove(object); }

        bool IsTarget(Tracked& object) const override { return dynamic_cast<T*>(&object) != nullptr; }

    private:
        bool CanAddObject(Tracked& object) const final { return CanAdd(dynamic_cast<T&>(object)); }
        ObjectHandleResult OnAddObject(Tracked& object) final { return OnAdd(dynamic_cast<T&>(object)); }
        void OnRemoveObject(Tracked& object) final { OnRemove(dynamic_cast<T&>(object)); }
        bool SetObjectFlags(Tracked& object, NodeFlags flags, bool add) final {
            T* const typed = dynamic_cast<T*>(&object);
            return typed != nullptr && SetFlags(*typed, flags, add);
        }
    };

    /// How many cells deep the reveal shows an obstacle, depending on its ground.
    struct ObstaclePenetrationSettings {
        struct PenetrationOverride {
            static void Describe(TypeBuilder<PenetrationOverride>& type);

            SDK::Node::Tag Tag = SDK::Node::Tag::Blocked;
            int Penetration = 0;
        };
        static void Describe(TypeBuilder<ObstaclePenetrationSettings>& type);

        /// Returns the largest depth of all.
        int GetMaxPenetration() const;
        int GetMaxPenetration(SDK::Node::Tag tag) const;

        int maxObstaclePenetration = 1;
        std::vector<PenetrationOverride> overrides;
    };

    // The grid of the current scene -----------------------------------------------------------------------------------

    /// Returns the grid from the end of a profile load until the profile is unloaded.
    static const Ref<MapLocking>& Instance() { return instance; }
    /// Returns whether the first reveal is complete.
    static bool IsInitialized() { return instance && instance->isInitialized; }
    static StaticEvent<> OnInitialized, OnDeInitialized;

    using OnFlagsChangedDelegate = Action<const NodeFlagsChange&>;
    /// Receives the current flags and the changed ones.
    using OnLocalFlagsChangedDelegate = Action<NodeFlags, NodeFlags>;
    /// Subscribes to the changes of all cells, including those of the first reveal.
    static void OnFlagsSubscribe(const OnFlagsChangedDelegate& handler) { OnFlagsChanged.Add(handler); }
    static void OnFlagsUnsubscribe(const OnFlagsChangedDelegate& handler) { OnFlagsChanged.Remove(handler); }
    /// Subscribes to one cell until the next load. The grid must be initialised.
    static void OnFlagsSubscribe(Cell position, const OnLocalFlagsChangedDelegate& handler);
    static void OnFlagsSubscribe(Vec3 worldPosition, const OnLocalFlagsChangedDelegate& handler);
    static void OnFlagsUnsubscribe(Cell position, const OnLocalFlagsChangedDelegate& handler);
    static void OnFlagsUnsubscribe(Vec3 worldPosition, const OnLocalFlagsChangedDelegate& handler);

    // Cells. All operations ignore cells outside the grid. ------------------------------------------------------------

    Vec3 StartPoint() const { return startPoint; }
    const Shared<Mask>& ObstacleMask() const { return obstacleMask; }
    bool IsInRange(Cell position) const { return CellRect{0, 0, width, height}.Contains(position); }
    /// These conversions need a cell inside the grid.
    int Pos2Index(Cell position) const { return position.x + position.y * width; }
    Cell Index2Pos(int index) const { return {index % width, index / width}; }
    Vec3 Index2World(int index) const { return nodes[static_cast<size_t>(index)].MapNode->WorldPosition(); }
    const Rectangle& Index2Rect(int index) const { return nodes[static_cast<size_t>(index)].WorldBounds; }
    /// Returns null for a position outside the grid.
    INode* GetNodeInfo(Cell position) const;
    /// Returns the cells in the map's index order.
    std::span<INode> GetAllNodes() const { return nodes; }
    /// These return whether the cell has all of `flags`.
    bool CheckFlags(Cell position, NodeFlags flags) const;
    bool CheckFlags(Vec3 worldPosition, NodeFlags flags) const;

    /// These add `flags` to cells and return whether any changed. Flags are never taken away, so without `add` nothing
    /// happens. No reveal is started.
    bool SetFlags(Cell position, NodeFlags flags, bool add);
    bool SetFlags(const CellRect& area, NodeFlags flags, bool add);
    bool SetFlags(const Bounds& area, NodeFlags flags, bool add);
    bool SetFlags(const IMapObject& object, NodeFlags flags, bool add);

    // Objects and obstacles -------------------------------------------------------------------------------------------

    /// Registers an object in its locked state. Returns false if no handle accepts it.
    bool ObjectAdd(Tracked& object);
    /// Restores an object's full state, takes it off the grid and reveals what it blocked. Returns false if no handle
    /// knows it.
    bool ObjectRemove(Tracked& object);
    /// Returns the indices of the cells under a registered object.
    std::vector<int> GetObjectNodes(Tracked& object) const;
    /// Returns the first handle that knows `object`, or null.
    ObjectHandle* GetHandle(Tracked& object) const;

    void ObstacleAdd(std::span<const Cell> positions, NodeFlags flags);
    /// These clear obstacle flags and start a reveal from the open cells nearby.
    void ObstacleRemove(std::span<const Cell> positions, NodeFlags flags);
    void ObstacleRemove(const Bounds& area, NodeFlags flags);

    bool IsRevealing() const { return isRevealing; }

    void OnCreate() override;
    void OnDestroy() override { Deinit(); }

private:
    struct ObjectData {
        std::vector<int> Nodes;
        ObjectHandleResult placed;
    };

    /// Accumulates flags by key, and lists the keys in order of first mention.
    template<class Key>
    class FlagsInOrder {
    public:
        void AddFlags(const Key& key, NodeFlags flags) {
            if (flags == NodeFlags::None) return;
            const auto [place, isNew] = places.try_emplace(key, entries.size());
            if (isNew) entries.emplace_back(key, NodeFlags::None);
            entries[place->second].second |= flags;
        }
        void Clear() {
            entries.clear();
            places.clear();
        }
        auto begin() const { return entries.begin(); }
        auto end() const { return entries.end(); }

    private:
        std::vector<std::pair<Key, NodeFlags>> entries;
        std::unordered_map<Key, size_t> places;
    };

    /// The cells that wait for the reveal. The lowest step is taken first, and within a step the newest cell.
    class Checklist {
    public:
        struct Entry {
            int index;
            bool isStart;  // A start cell passes on all flags, whatever the reveal knows about it.
        };

        size_t Count() const { return count; }
        void Add(size_t step, Entry entry);
        /// These need a list that isn't empty.
        size_t FrontStep();
        Entry Take();
        void Clear();

    private:
        std::vector<std::vector<Entry>> steps;
        size_t front = 0, count = 0;
    };

    /// What the running reveal knows about a cell.
    struct KnownNode {
        NodeFlags flags = NodeFlags::None;
        bool isMet = false;
        bool isPassed = false;  // It was taken from the checklist and hasn't been queued again.
    };

    void InitIfLoaded();
    void InitGrid();
    void InitObjects(Player& player);
    void Deinit();
    Node* GetNode(Cell position);
    Node& GetNode(int index) { return nodes[static_cast<size_t>(index)]; }
    bool SetFlags(Node& node, NodeFlags flags, bool add);

    /// Starts a reveal from those of `indices` that are open in one of `layers`.
    void RevealFromOpen(std::vector<int> indices, NodeFlags layers);
    /// Starts a reveal at `speed` rings per sixtieth of a second, or joins the running one.
    void CheckAvailable(std::span<const int> indices, float speed);
    Routine<> Reveal(float speed);
    void TakeNextNode();
    void Spread(Node& next, NodeFlags flags, size_t nextStep);
    void UnlockObjectsOn(const Node& node, NodeFlags flags);
    void ShowObstacles();
    void UnlockObjects();
    /// Returns the layers in which objects block the cell.
    NodeFlags FilledLayers(const Node& node) const;

    static constinit Ref<MapLocking> instance;
    static StaticEvent<const NodeFlagsChange&> OnFlagsChanged;

    std::vector<Shared<ObjectHandle>> handles;
    Vec3 startPoint;
    float defaultOpenSpeed = 0.5f, initOpenSpeed = 99999;
    Shared<UnlockingHandle> unlockingOverride;
    Shared<Mask> obstacleMask;
    float objectFillThreshold = 0.5f;  // the coverage at which objects block a cell
    ObstaclePenetrationSettings obstaclePenetrationSettings;

    bool isInitialized = false;
    int width = 0, height = 0;
    std::vector<Node> nodes;
    std::unordered_map<Ref<Tracked>, ObjectData> objectLinks;

    // The working memory of the reveal, which is reused by each run.
    RoutineRef<> checkAvailableRoutine;
    bool isRevealing = false;
    Checklist availableChecklist;
    std::vector<KnownNode> knownNodes;
    FlagsInOrder<Ref<Tracked>> objectsToUnlock;
    FlagsInOrder<int> obstaclesToClear, obstaclesToClearSwap;
};

}  // namespace Tolvar::SDK
