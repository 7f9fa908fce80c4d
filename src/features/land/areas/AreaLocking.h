#pragma once

#include <span>

#include "engine/events/Subscriptions.h"
#include "engine/scene/SceneObject.h"
#include "land/locking/NodeFlags.h"

namespace Tolvar::SDK {

class Area;
class EntityBase;
class Node;

/// A lock grid whose flags follow the purchasable areas. Cells of a clickable locked area are `Visible`, cells of other
/// locked areas have no flags, and all other cells have both. Entities get no view until their area is visible.
class AreaLocking final : public Component {
public:
    struct AreaNode {
        int Index = 0;
        Node* MapNode = nullptr;
        NodeFlags Flags = NodeFlags::None;
        /// Raised with the current flags and the changed ones.
        Event<NodeFlags, NodeFlags> OnFlagsChanged;

        bool IsAvailable() const { return HasAll(Flags, NodeFlags::Available); }
        bool IsVisible() const { return HasAll(Flags, NodeFlags::Visible); }
    };
    using OnFlagsChangedDelegate = Action<const NodeFlagsChange&>;

    static void Describe(TypeBuilder<AreaLocking>& type);

    static const Ref<AreaLocking>& Instance() { return instance; }
    static void OnFlagsSubscribe(const OnFlagsChangedDelegate& handler) { OnFlagsChanged.Add(handler); }
    static void OnFlagsUnsubscribe(const OnFlagsChangedDelegate& handler) { OnFlagsChanged.Remove(handler); }

    bool IsInRange(Cell position) const;
    int Pos2Index(Cell position) const { return position.x + position.y * size.x; }
    Cell Index2Pos(int index) const { return {index % size.x, index / size.x}; }
    /// Returns the cells of a rectangle, clipped to the grid, by descending x and then descending y.
    std::vector<AreaNode*> GetNodesInArea(Cell position, Cell extent);
    /// Returns null for a position outside the grid.
    AreaNode* GetNodeInfo(Cell position);
    std::span<const AreaNode> GetAllNodes() const { return nodes; }
    /// Adds `flags` if `add` is set, and otherwise sets exactly these. Returns whether the cell changed.
    bool SetFlags(AreaNode& node, NodeFlags flags, bool add);
    /// Gives the cells of `area` the flags of its state.
    void SetFlagsArea(const Area& area);

    /// These return whether the entity's area lets it be seen, and tapped.
    static bool CheckVisible(const EntityBase& entity);
    static bool CheckAvailiable(const EntityBase& entity);

    void OnCreate() override;
    void OnDestroy() override { subscriptions.Clear(); }

private:
    void InitGrid();
    void OnUnlocked(Area& area);
    Routine<> RevisitAfterShowing();
    /// Updates the neighbours of the changed areas, and the entities that are hidden or can't be tapped.
    void Revisit();
    bool OnVisibilityConfirm(EntityBase& entity);
    void OnBeforeLoaded();

    static constinit Ref<AreaLocking> instance;
    static StaticEvent<const NodeFlagsChange&> OnFlagsChanged;

    Cell size;
    std::vector<AreaNode> nodes;
    std::vector<bool> isBlocked;  // by grid index: whether a blocker area has the cell
    std::vector<Ref<Area>> changedAreas;
    std::vector<Ref<EntityBase>> hiddenEntities, unclickableEntities;
    RoutineRef<> revisit;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
