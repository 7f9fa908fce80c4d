#pragma once

#include <unordered_map>

#include "core/localisation/StringLocale.h"
#include "core/runtime/Delay.h"
#include "core/runtime/UnlockCondition.h"
#include "engine/scene/SceneObject.h"
#include "world/map/Node.h"

namespace Tolvar::SDK {

class Player;

enum class MapControlMode { Normal, Drag };

/// The town's grid, with cells of one unit. It picks and selects the object under the pointer, and lets the player drag
/// objects to other cells.
class Map final : public Component {
public:
    static void Describe(TypeBuilder<Map>& type);

    /// Returns the map of the current scene.
    static const Ref<Map>& Instance() { return instance; }
    /// Returns whether the cells have been built, which happens in the first frame.
    static bool IsInitialized() { return instance && instance->isBuilt; }

    // The grid -------------------------------------------------------------------------------------------------------

    struct GridExtent {
        Vec3 center;
        int width, depth;  // in cells
    };
    static StaticEvent<const GridExtent&> OnGridInitialized;
    /// Raised after the configured ground has been applied. Listeners that modify the ground should do so here.
    static StaticEvent<> OnRegionsBake;
    /// Requests a temporary hint route through the given world positions. An empty list removes the current route.
    static StaticEvent<const std::vector<Vec3>&> OnShowRoute;

    struct Region {
        static void Describe(TypeBuilder<Region>& type);
        int x = 2, y = 2, width = 5, height = 5;
        Node::Tag tags = Node::Tag::Normal;
    };

    Cell Size() const { return size; }
    Vec3 Center() const;
    /// Returns null for a cell outside the grid. The same applies below.
    Node* At(Cell cell);
    Node* At(int x, int y) { return At(Cell{x, y}); }
    Node* At(int index);
    Node* At(Vec3 point) { return At(World2Map(point)); }
    Cell World2Map(Vec3 point) const;
    Vec3 Map2World(Cell cell) const { return Map2World(Vec2(static_cast<float>(cell.x), static_cast<float>(cell.y))); }
    Vec3 Map2World(Vec2 cell) const;
    Cell Index2Map(int index) const { return {index % size.x, index / size.x}; }
    int Map2Index(Cell cell) const { return cell.y * size.x + cell.x; }
    bool IsInBounds(Cell cell) const { return IsInBounds(cell, size); }
    static bool IsInBounds(Cell cell, Cell size);
    /// Converts a cell relative to the world origin to a cell of the map's grid.
    static Cell WorldGrid2MapGrid(Cell cell);
    std::vector<Node>& GetNodes() { return mapGrid; }
    /// Returns the cells under `bounds`, column by column, from the highest x and z to the lowest.
    std::vector<Node*> GetNodesInArea(const Bounds& bounds);
    /// Returns the cells from `first` to `last`, inclusive.
    std::vector<Node*> GetNodesInArea(Cell first, Cell last);
    /// Returns the cells around `bounds`. Corner cells appear twice.
    std::vector<Node*> GetNodesAroundArea(const Bounds& bounds);
    std::vector<Region>& Regions() { return regions; }
    void RegionsBake();

    // Objects --------------------------------------------------------------------------------------------------------

    static StaticEvent<bool(IMapObject&)> CanAddObject;
    static StaticEvent<IMapObject&> OnObjectAdd, OnObjectRemove;
    static StaticEvent<Node&, IMapObject&> OnNodeAdd, OnNodeRemove;

    /// Registers `object` on the cells that it now covers. A `baseDepth` of -1 leaves the ground free.
    void ObjectPut(IMapObject& object, int baseDepth = 0);
    void ObjectAdd(IMapObject& object, Node& node, int depth, std::function<bool(Vec3)> collisionCheck = {});
    void ObjectRemove(IMapObject& object);
    using Component::GetObject;
    IMapObject* GetObject(Vec3 position, int depth);
    std::vector<IMapObject*> GetObjects(Vec3 position, int depth);

    // Free space -----------------------------------------------------------------------------------------------------

    /// How far object colliders extend below the ground.
    static constexpr float ColliderSinkHeight = 0.2f;
    /// The height that the counters at the top of the screen and the buttons above a lifted object need together, in
    /// canvas units.
    static constexpr float HeightOfButtons = 190;
    /// Any listener can return false to forbid placing the object on the cell.
    static StaticEvent<bool(const IMapObject&, const Node&)> IsNodeAvailable;

    static bool NodeIsAvailable(const IMapObject& object, const Node& node);
    static bool CheckFreeSpace(const IMapObject& object, const std::vector<Node*>& nodes);
    static bool CheckFreeSpace(const IMapObject& object, Vec3 position);
    /// Finds the nearest free position within `radius`, or returns false. With a radius of 0, the range depends on the
    /// object's size.
    static bool FindFreeSpace(const IMapObject& object, Vec3 position, Vec3& result, int radius = 0);
    /// Returns `position` snapped to the grid for an object of this size.
    static Vec3 SnapToNavGrid(Vec3 position, Vec3 size, bool isFlipped);
    /// Moves `object` to its snapped position.
    static Vec3 SnapToNavGrid(IMapObject& object);
    /// Returns a box that starts at the centre of the first cell under `bounds` and has the size of all those cells.
    static Bounds SnapToNavGrid(const Bounds& bounds);
    struct CellRange {
        Cell first, last;  // inclusive
    };
    static CellRange GetBoundingBoxLocal(const Bounds& bounds);
    static Bounds GetBoundingBox(const IMapObject& object);
    static Bounds GetBoundingBox(const IMapObject& object, Vec3 position);
    static Bounds GetBoundingBox(Vec3 position, Vec3 size, bool isFlipped);
    static bool IsWithinMapBorders(Vec3 position, Vec3 size, bool isFlipped);
    static bool IsWithinMapBorders(const IMapObject& object);

    // Taps and the selection -----------------------------------------------------------------------------------------

    /// Raised with the object that was hit, which may be null, and whether taps are allowed.
    static StaticEvent<Ref<SceneObject>, bool> OnClick;
    static StaticEvent<IMapObject&> OnObjectClick, OnObjectSelect, OnObjectDeselect;

    static IMapObject* CurrentSelected();
    void SelectMapObject(IMapObject& object);
    /// Deselects the object. If it is being dragged, it is dropped first, which can fail unless `forced` is set.
    void DeselectCurrentMapObject(bool forced);

    // Picking the object under the pointer. Colliders on the "Clicker" layer come first, then those on "Clickable" and
    // "Area", then the objects that cover the cell. A depth skips that many of the latter.

    static Ref<SceneObject> GetScreenPointObject(int depth = 0);
    static Ref<SceneObject> GetScreenPointCollider();
    static Ref<SceneObject> GetScreenPointMapObject(int depth = 0);
    static std::vector<Ref<SceneObject>> GetScreenPointObjects(int depth = 0);
    /// Like the above, but at any point of the screen.
    static Ref<SceneObject> GetObjectAt(Vec2 screenPoint, int depth = 0);
    static std::vector<Ref<SceneObject>> GetObjectsAt(Vec2 screenPoint, int depth = 0);
    static bool PointRayContainsObject(const SceneObject& object);
    static bool IsCursorOverSelection();

    // Dragging -------------------------------------------------------------------------------------------------------

    static StaticEvent<MapControlMode> OnModeChanged;
    /// Listeners may clear the flag to forbid dragging the object.
    static StaticEvent<IMapObject&, bool&> IsDragAllowed;
    /// Listeners may replace the object, or set it to null to refuse the drag.
    static StaticEvent<IMapObject*&> OnValidateDragObject;
    static StaticEvent<IMapObject&> OnDragStart, OnDragFinalize;
    struct DragProgress {
        IMapObject& object;
        const std::vector<Node*>& nodes;  // the cells under the object
        bool fits;
    };
    static StaticEvent<const DragProgress&> OnDragCellProgress;
    /// Raised when the finger is lifted. Listeners may change whether a confirmation is requested.
    static StaticEvent<IMapObject&, bool&> OnDragEnd;
    /// Raised when a drop is being confirmed. Listeners may veto it through the flag.
    static StaticEvent<IMapObject&, bool&> OnDragConfirm, BeforeDragConfirm;
    /// Raised before a drag is cancelled, for example because the object doesn't fit. Listeners may veto it.
    static StaticEvent<bool&, bool> BeforeDragCancel;
    /// Shows or hides the buttons that confirm a drop. Without a listener, drops need no confirmation.
    static StaticEvent<bool> OnConfirmUIRequested;
    /// These report the progress of a long press, from 0 to 1, and its end, whether it completed or not.
    static StaticEvent<SceneObject&, float> OnLongPressProgress;
    static StaticEvent<> OnLongPressEnd;

    static MapControlMode CurrentMode();
    static IMapObject* DraggedObject();
    /// These return the position at which the drag started, and the last position at which the object fitted.
    static Vec3 DraggedObjectPositionOrigin();
    static bool DraggedObjectFlipOrigin();
    static Vec3 DraggedObjectLastAllowedPoint();
    bool IsDragAvailable();
    void StartDrag(IMapObject& object, Action<> onDragConfirm, Action<> onDragCancel);
    /// Starts dragging `object`, keeping the current callbacks.
    void StartDrag(IMapObject& object);
    /// These return true if the drag has ended.
    bool DragAccept(bool forced = false);
    bool DragCancel(bool forced = false);

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    /// The ground area in which a tap hits an object's sprite: its footprint, extended away from the camera by its
    /// height.
    struct Picture {
        Vec3 ground, lowest, highest;
        float halfWidth = 0;
    };
    struct Claims {
        Ref<IMapObject> object;
        std::vector<Node*> nodes;  // a cell claimed twice is listed twice
        Picture picture;
    };
    using Links = std::unordered_map<Ref<IMapObject>, Claims>;

    void ReadCamera(const SceneObject& camera);

    void Claim(Claims& claims, Cell cell, int priority, const std::function<bool(Vec3)>& collisionCheck);
    void ClaimBehind(Claims& claims, Cell low, Cell high, int steps, int priority);
    void TellClaims(IMapObject& object);
    Links::node_type Release(IMapObject& object);
    Picture PictureOf(Vec3 ground, Vec3 objectSize) const;
    bool Meets(const Picture& picture, Vec3 point) const;

    Ref<SceneObject> GetScreenPointObjectAuto();
    bool CameraOnClickValidate();
    void CameraOnClick(bool clicksAllowed);
    void Tap(SceneObject& target);
    void DeselectUnlessIn(const Ref<SceneObject>& target);

    bool CameraOnClickBeginCharge();
    void CameraOnClickCharging(float progress);
    void CameraOnClickCharged();
    void CameraOnClickEndCharge();
    void BeforePlayerLoad(Player& player, bool isFirstLoad);
    RoutineRef<> BeforeSceneLoad(const std::string& scene, bool isOther);
    void SetMode(MapControlMode newMode);
    bool CanLift(IMapObject& object);
    Routine<> Carry();
    /// Moves the view to a lifted object unless the player sees it and, above it, the buttons that end its move.
    static void KeepInSight(IMapObject& object);
    void DragProcess(IMapObject& object);
    void Drop(IMapObject& object);
    void DragFinalize(bool isConfirmed);

    static constinit Ref<Map> instance;

    Cell size{50, 50};
    std::vector<Region> regions;
    bool isBuilt = false;
    std::vector<Node> mapGrid;
    Bounds sceneBounds;  // its minimum is the centre of the first cell

    // Values derived from the camera's angle.
    float cameraXKoef = 0;         // the tangent of its pitch
    float heightPerCell = 0;       // the height that hides one more cell
    Vec3 awayVector, rightVector;  // on the ground
    Vec3 flatHeightOffset;         // the ground that one unit of height hides

    Links nodeLinks;
    bool preciseRootCollisions = false;

    Ref<IMapObject> currentSelected;
    Ref<SceneObject> lastTarget;  // target of the last press
    Cell lastCell;
    double lastPressTime = 0;
    int currentDepth = 0;
    bool enableOrderedClicksForColliders = true;

    Ref<IClickChargeable> longPressTarget;
    bool dragEnabled = true, cancelDragOnTap = false, alwaysShowDragConfirm = true;
    Shared<UnlockCondition> dragUnlockCondition;
    StringLocale dragNotAllowedTag = "DragNotAllowed";
    MapControlMode currentMode = MapControlMode::Normal;
    Vec3 dragOrigin, lastAllowedPoint;
    bool flipOrigin = false;
    bool allow = false;  // the dragged object fits at its position
    bool isPuttingBack = false;
    double dragStartTime = -1;  // set while the finger that began the drag is down
    bool isAsking = false;      // waiting for the player to confirm the drop
    Action<> dragConfirmed, dragCancelled;
    RoutineRef<> drag;
};

/// Blocks queued calls while the player drags an object.
class QueueConditionMap final : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void Check(MapControlMode mode) const;
};

}  // namespace Tolvar::SDK
