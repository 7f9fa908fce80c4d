#pragma once

#include <map>
#include <unordered_map>

#include "engine/drawing/Mesh.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "engine/values/Value.h"
#include "town/roads/RoadPoint.h"

namespace Tolvar::SDK {

class EntityData;
class Item;
class Player;
class RoadFlag;

/// A road of square cells on the map. It derives each cell's piece from its neighbours, draws all cells as one mesh,
/// saves them, and lets the player add and delete cells. The road's parent must be at the origin.
class RoadBase : public Component {
public:
    static void Describe(TypeBuilder<RoadBase>& type);
    /// Start-up hook that updates the navigation mesh after every profile load.
    static void SubscribeEvents();
    static void Reset();

    using Cells = std::vector<Shared<RoadPoint>>;

    /// Raised with the number of cells that were paid when an edit is confirmed.
    static StaticEvent<int> OnRoadBuyed;
    /// Raised when the player has added or deleted cells, and the nodes under them have their new tags.
    static StaticEvent<> OnChanged;
    /// Raised when the player taps a cell that can be deleted.
    static StaticEvent<RoadBase&> OnDeleteModeActivated;
    Event<> OnPointAdded;

    // Cells -----------------------------------------------------------------------------------------------------------

    /// Returns the key of a cell, which is made of its coordinates truncated toward zero.
    static uint64_t PointAddress(Vec2 point);

    Vec2 CellSize() const { return {CellWidth, CellHeight}; }
    /// Returns all cells, including unconfirmed ones, in the order in which they were added.
    const Cells& Points() const { return points; }
    bool HavePoint(Vec2 point) const { return pointsByAddress.contains(PointAddress(point)); }
    /// Returns whether there is a cell `x` and `z` cells away from `point`.
    bool HaveNeighbour(const RoadPoint& point, int x, int z) const { return HavePoint(Step(point.Point, x, z)); }
    virtual bool HaveNeiberhoods(const RoadPoint& point) const;
    /// Returns the centre of the cell that contains a world position. A position half-way between two cells belongs
    /// to the one nearer the road's origin.
    Vec2 Snap(Vec3 position) const;
    /// Returns the cell under a world position, or null.
    Shared<RoadPoint> GetRoadPoint(Vec3 position) const { return At(Snap(position)); }
    /// Returns the straight run of deletable cells through `start`, beginning with it. The run ends before junctions.
    Cells GetLine(const Shared<RoadPoint>& start) const;

    /// Adds a cell, unless its key is taken.
    void AddPointOnce(const Shared<RoadPoint>& point);
    /// Like AddPointOnce, but also raises OnPointAdded unless `silent` is set.
    void AddPoint(const Shared<RoadPoint>& point, bool silent = false);
    void RemovePoint(const Shared<RoadPoint>& point);
    /// These replace all cells.
    void Init(std::span<const Vec2> centres);
    void Init(const Cells& cells);
    /// Adds the designer's cells that are missing.
    void RestoreDesignedPoints();

    // Node tags -------------------------------------------------------------------------------------------------------

    using NodeTags = std::map<Node*, Node::Tag>;
    /// Sets the entries of the nodes under a confirmed cell.
    virtual void SetTags(const RoadPoint&, NodeTags&) const {}
    /// Tags the nodes under all confirmed cells, and gives those without a cell their former tags back. The tags depend
    /// only on the cells, and not on the order of edits and loads.
    static void SetAllTags();

    // The mesh --------------------------------------------------------------------------------------------------------

    const std::vector<RoadPointSettings>& PieceSettings() const { return Settings; }
    virtual void ReCalPointTypes();
    /// Recomputes the pieces and tags, rebuilds the mesh and queues an update of the navigation mesh.
    void ReBuild();
    /// Like ReBuild, but first replaces the pictures of the pieces.
    void ReBuild(const std::vector<RoadPointSettings>& settings);
    /// Recalculates the navigation mesh if a road has changed since the last call.
    static void UpdateNavigation();

    // Editing ---------------------------------------------------------------------------------------------------------

    /// Returns the shop record that stands for this road.
    const Ref<EntityData>& RoadEntity() const { return roadEntity; }
    /// Returns the cell that was last added or tapped.
    const Shared<RoadPoint>& CurrentPoint() const { return currentPoint; }
    const Cells& UnconfirmedPoints() const { return unconfirmedPoints; }
    bool IsEditMode() const { return edited == this; }
    /// Returns whether the player can add cells, which ends when the payment begins.
    bool IsDrawing() const { return IsEditMode() && !isPaying; }

    /// Starts an edit and opens its window. Only one road is edited at a time.
    void EditModeOn();
    /// Adds an unconfirmed cell at a world position if the place is free.
    virtual void TryCreatePoint(Vec3 position);
    void TryCreatePointOnScreen(Vec2 screenPoint);
    /// Returns how many of the unconfirmed cells the player pays for.
    virtual int CountPaidCells() const { return static_cast<int>(unconfirmedPoints.size()); }
    Shared<Item> GetPrice() const;
    /// Commits the edit. Unless `forced` is set, it is paid first, and cancelled if the payment is declined.
    virtual void ConfirmChanges(bool forced);
    virtual void CancelChanges();
    /// Makes the cell at a world position the current one and highlights its run.
    void SelectRoadPart(Vec3 position);
    /// Deletes the run of the current cell in the next frame.
    Routine<> Delete();

    Value Serialize() const;
    void Deserialize(Player& player, const Value& section);

    void OnStart() override;
    void OnDestroy() override;

protected:
    Vec2 Step(Vec2 from, int x, int z) const;
    Shared<RoadPoint> At(Vec2 point) const;
    RoadPointType NeighbourMask(const RoadPoint& point) const;
    void ClearPoints();
    /// Returns a new cell at a world position, or null if the road has one there.
    Shared<RoadPoint> NewPointAt(Vec3 position);
    void AddUnconfirmed(const Shared<RoadPoint>& point);

    /// Returns whether a new cell may be added. Overrides may prepare the cell.
    virtual bool Accept(RoadPoint& point) { return point.IsAvailible(); }
    virtual void CheckCross(const RoadPoint&) {}
    virtual bool IsDrawn(const RoadPoint&) const { return true; }
    /// Rebuilds the road, and those that depend on it, after confirmed cells were added or deleted.
    virtual void ReBuildAll() { ReBuild(); }
    virtual bool IsSavedAsCross(const RoadPoint& point) const { return point.IsCross; }
    virtual void RefreshFlags() {}
    virtual void EditModeOff();
    void ShowFlagsAtDefault() const;

    Cells InitPoints;
    std::vector<Ref<RoadFlag>> flags;
    Cells unconfirmedPoints;
    Subscriptions subscriptions;

private:
    Cells CopyDesignedPoints();
    bool IsConfirmed(const Shared<RoadPoint>& point) const;
    bool RunsAlongX(const RoadPoint& point) const { return HaveNeighbour(point, -1, 0) || HaveNeighbour(point, 1, 0); }
    void ReadPoint(const Value& saved);
    void FillMesh();
    static void QueueNavigation();
    void AbortEdit();
    void GameCameraOnClick(bool clicksAllowed);
    bool MapOnIsNodeAvailable(const IMapObject& object, const Node& node) const;

    static inline constinit Ref<RoadBase> edited;
    static inline bool isRoadsDirty = false;

    // Read from the data file.
    float CellWidth = 1, CellHeight = 1;
    std::vector<RoadPointSettings> Settings;
    int requiredLevelForEditing = 0;
    Ref<EntityData> roadEntity;
    std::string serializedTag;

    Cells points;
    std::unordered_map<uint64_t, Shared<RoadPoint>> pointsByAddress;
    Shared<RoadPoint> currentPoint;
    Owned<Mesh> mesh;
    bool isPaying = false, ownsSaveKey = false;
};

}  // namespace Tolvar::SDK
