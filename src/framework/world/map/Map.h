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

/// The grid that the town stands on, in cells of one unit. Finds what is under the finger, selects it, and lets the
/// player carry it to another place.
class Map final : public Component {
public:
    static void Describe(TypeBuilder<Map>& type);

    /// The present scene's.
    static const Ref<Map>& Instance() { return instance; }
    /// Its cells exist; from the first frame on.
    static bool IsInitialized() { return instance && instance->isBuilt; }

    // The grid -------------------------------------------------------------------------------------------------------

    /// With its middle, its width and its depth.
    static StaticEvent<Vec3, int, int> OnGridInitialized;
    /// The ground is as designers made it: whoever changes it does so now.
    static StaticEvent<> OnRegionsBake;

    struct Region {
        static void Describe(TypeBuilder<Region>& type);
        int x = 2, y = 2, width = 5, height = 5;
        Node::Tag tags = Node::Tag::Normal;
    };

    Cell Size() const { return size; }
    Vec3 Center() const;
    /// Null off the grid, as below.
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
    /// A cell that is counted from the origin of the world.
    static Cell WorldGrid2MapGrid(Cell cell);
    std::vector<Node>& GetNodes() { return mapGrid; }
    /// Those under a box, column by column, from the highest x and z to the lowest.
    std::vector<Node*> GetNodesInArea(const Bounds& bounds);
    /// The last cell is one of them.
    std::vector<Node*> GetNodesInArea(Cell first, Cell last);
    /// Those around a box; the corners come twice.
    std::vector<Node*> GetNodesAroundArea(const Bounds& bounds);
    std::vector<Region>& Regions() { return regions; }
    void RegionsBake();

    // Objects on it --------------------------------------------------------------------------------------------------

    static StaticEvent<bool(IMapObject&)> CanAddObject;
    static StaticEvent<IMapObject&> OnObjectAdd, OnObjectRemove;
    static StaticEvent<Node&, IMapObject&> OnNodeAdd, OnNodeRemove;

    /// Takes the cells that it covers now; a base depth of -1 leaves the ground free.
    void ObjectPut(IMapObject& object, int baseDepth = 0);
    void ObjectAdd(IMapObject& object, Node& node, int depth, std::function<bool(Vec3)> collisionCheck = {});
    void ObjectRemove(IMapObject& object);
    using Component::GetObject;
    IMapObject* GetObject(Vec3 position, int depth);
    std::vector<IMapObject*> GetObjects(Vec3 position, int depth);

    // Room -----------------------------------------------------------------------------------------------------------

    /// How far boxes of objects reach below the ground.
    static constexpr float ColliderSinkHeight = 0.2f;
    /// Vetoes on cells for objects: asked until one says no.
    static StaticEvent<bool(const IMapObject&, const Node&)> IsNodeAvailable;

    static bool NodeIsAvailable(const IMapObject& object, const Node& node);
    static bool CheckFreeSpace(const IMapObject& object, const std::vector<Node*>& nodes);
    static bool CheckFreeSpace(const IMapObject& object, Vec3 position);
    /// The nearest free place around; false when there is none that near. Without a radius, larger things look farther.
    static bool FindFreeSpace(const IMapObject& object, Vec3 position, Vec3& result, int radius = 0);
    /// The place in whole cells for a thing of this size.
    static Vec3 SnapToNavGrid(Vec3 position, Vec3 size, bool isFlipped);
    /// Moves it there.
    static Vec3 SnapToNavGrid(IMapObject& object);
    /// From the middle of the first cell under a box, as large as all its cells.
    static Bounds SnapToNavGrid(const Bounds& bounds);
    struct CellRange {
        Cell first, last;  // both are in it
    };
    static CellRange GetBoundingBoxLocal(const Bounds& bounds);
    static Bounds GetBoundingBox(const IMapObject& object);
    static Bounds GetBoundingBox(const IMapObject& object, Vec3 position);
    static Bounds GetBoundingBox(Vec3 position, Vec3 size, bool isFlipped);
    static bool IsWithinMapBorders(Vec3 position, Vec3 size, bool isFlipped);
    static bool IsWithinMapBorders(const IMapObject& object);

    // Taps and the selection -----------------------------------------------------------------------------------------

    /// What was hit, if anything, and whether taps are allowed.
    static StaticEvent<Ref<SceneObject>, bool> OnClick;
    static StaticEvent<IMapObject&> OnObjectClick, OnObjectSelect, OnObjectDeselect;

    static IMapObject* CurrentSelected();
    void SelectMapObject(IMapObject& object);
    /// While it is carried, this puts it down first; without force that may fail.
    void DeselectCurrentMapObject(bool forced);

    // What is under the pointer. Shapes on the layer "Clicker" come before those on "Clickable" and "Area", and these
    // before what covers the cell; a depth leaves out the first of those.

    static Ref<SceneObject> GetScreenPointObject(int depth = 0);
    static Ref<SceneObject> GetScreenPointCollider();
    static Ref<SceneObject> GetScreenPointMapObject(int depth = 0);
    static std::vector<Ref<SceneObject>> GetScreenPointObjects(int depth = 0);
    static bool PointRayContainsObject(const SceneObject& object);
    static bool IsCursorOverSelection();

    // Dragging -------------------------------------------------------------------------------------------------------

    static StaticEvent<MapControlMode> OnModeChanged;
    /// May forbid to lift an object.
    static StaticEvent<IMapObject&, bool&> IsDragAllowed;
    /// May replace the object, or refuse it with null.
    static StaticEvent<IMapObject*&> OnValidateDragObject;
    static StaticEvent<IMapObject&> OnDragStart, OnDragFinalize;
    /// The cells below it, and whether it fits.
    static StaticEvent<IMapObject&, const std::vector<Node*>&, bool> OnDragCellProgress;
    /// The finger is up; handlers may change whether to ask for a confirmation.
    static StaticEvent<IMapObject&, bool&> OnDragEnd;
    /// It is to stay here; handlers may forbid that.
    static StaticEvent<IMapObject&, bool&> OnDragConfirm, BeforeDragConfirm;
    /// It is to go back, perhaps since it didn't fit; handlers may forbid that.
    static StaticEvent<bool&, bool> BeforeDragCancel;
    /// Shows and hides the buttons that confirm a drop. When nobody has any, things stay where they are dropped.
    static StaticEvent<bool> OnConfirmUIRequested;
    /// A long press is under way on something, which fills from 0 to 1; and it is over, complete or not.
    static StaticEvent<SceneObject&, float> OnLongPressProgress;
    static StaticEvent<> OnLongPressEnd;

    static MapControlMode CurrentMode();
    static IMapObject* DraggedObject();
    /// Where it goes back to, and where it fitted last.
    static Vec3 DraggedObjectPositionOrigin();
    static Vec3 DraggedObjectLastAllowedPoint();
    bool IsDragAvailable();
    void StartDrag(IMapObject& object, Action<> onDragConfirm, Action<> onDragCancel);
    /// With the callbacks that it has already.
    void StartDrag(IMapObject& object);
    /// True when the drag is over.
    bool DragAccept(bool forced = false);
    bool DragCancel(bool forced = false);

    void OnCreate() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    /// Where a tap on the ground means the picture of an object: on its footprint, stretched away from the camera by
    /// its height.
    struct Picture {
        Vec3 ground, lowest, highest;
        float halfWidth = 0;
    };
    struct Claims {
        Ref<IMapObject> object;
        std::vector<Node*> nodes;  // one that it covers twice comes twice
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
    void DragProcess(IMapObject& object);
    void Drop(IMapObject& object);
    void DragFinalize(bool isConfirmed);

    static constinit Ref<Map> instance;

    Cell size{50, 50};
    std::vector<Region> regions;
    bool isBuilt = false;
    std::vector<Node> mapGrid;
    Bounds sceneBounds;  // its lowest corner is the middle of the first cell

    // How the camera looks at the ground.
    float cameraXKoef = 0;         // the tangent of its pitch
    float heightPerCell = 0;       // what hides one cell more
    Vec3 awayVector, rightVector;  // on the ground
    Vec3 flatHeightOffset;         // the ground that one unit of height hides

    Links nodeLinks;
    bool preciseRootCollisions = false;

    Ref<IMapObject> currentSelected;
    Ref<SceneObject> lastTarget;  // of the last press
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
    bool allow = false;  // it fits where it is now
    bool isPuttingBack = false;
    double dragStartTime = -1;  // while the finger that lifted it is down
    bool isAsking = false;      // whether it is to stay, until the player answers
    Action<> dragConfirmed, dragCancelled;
    RoutineRef<> drag;
};

/// Holds queued calls while the player carries something.
class QueueConditionMap final : public Delay::Condition {
public:
    bool IsValid() const override;
    void Subscribe() override;
    void Unsubscribe() override;

private:
    void Check(MapControlMode mode) const;
};

}  // namespace Tolvar::SDK
