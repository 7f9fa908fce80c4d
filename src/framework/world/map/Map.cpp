/*
 * Builds the grid and converts between world positions, cells and indices. OnCreate publishes the
 * instance and subscribes to input; OnStart then sets the bounds and cells, on which the
 * conversions and area queries depend. The camera's angle is read once there, just before the
 * regions are merged into the cells' tags. OnDestroy ends a running drag while the instance is
 * still reachable.
 */
#include "world/map/Map.h"

#include "core/extensions/ExVectors.h"
#include "engine/drawing/Camera.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "gui/windows/GUIManager.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

namespace {

// The offset from a cell's corner to its centre.
constexpr Vec3 HalfGrid{0.5f, 0, 0.5f};

// Shrinks a box slightly, to exclude cells that it only touches.
Bounds WithoutEdges(const Bounds& box) { return {box.center, box.size * 0.995f}; }

Vec3 OnGround(Vec3 direction) { return Vec3{direction.x, 0, direction.z}.Normalized(); }

}  // namespace

// Constant initialisation lets code in other files subscribe during static initialisation,
// whatever the link order.
constinit Ref<Map> Map::instance;
constinit StaticEvent<const Map::GridExtent&> Map::OnGridInitialized;
constinit StaticEvent<> Map::OnRegionsBake;
constinit StaticEvent<const std::vector<Vec3>&> Map::OnShowRoute;

void Map::Region::Describe(TypeBuilder<Region>& type) {
    type.Field("x", &Region::x)
        .Field("y", &Region::y)
        .Field("width", &Region::width)
        .Field("height", &Region::height)
        .Field("tags", &Region::tags);
}

void Map::Describe(TypeBuilder<Map>& type) {
    type.Name("Tolvar.SDK.World.Map")
        .Base<Component>()
        .Order(-500)  // other objects register on the grid when they start
        .Field("size", &Map::size)
        .Field("regions", &Map::regions)
        .Field("preciseRootCollisions", &Map::preciseRootCollisions)
        .Field("enableOrderedClicksForColliders", &Map::enableOrderedClicksForColliders)
        .Field("dragEnabled", &Map::dragEnabled)
        .Field("dragUnlockCondition", &Map::dragUnlockCondition)
        .Field("cancelDragOnTap", &Map::cancelDragOnTap)
        .Field("alwaysShowDragConfirm", &Map::alwaysShowDragConfirm)
        .Field("dragNotAllowedTag", &Map::dragNotAllowedTag);
}

void Map::OnCreate() {
    instance = this;
    if (dragUnlockCondition) dragUnlockCondition->Init(nullptr);
    Player::OnBeforeLoad.Add<&Map::BeforePlayerLoad>(this);
    PlayerSceneManager::OnLoadBegin.Add<&Map::BeforeSceneLoad>(this);
    GameCamera::OnClickValidate.Add<&Map::CameraOnClickValidate>(this);
    GameCamera::OnClick.Add<&Map::CameraOnClick>(this);
    GameCamera::OnClickBeginCharge.Add<&Map::CameraOnClickBeginCharge>(this);
    GameCamera::OnClickCharging.Add<&Map::CameraOnClickCharging>(this);
    GameCamera::OnClickCharged.Add<&Map::CameraOnClickCharged>(this);
    GameCamera::OnClickEndCharge.Add<&Map::CameraOnClickEndCharge>(this);
    GUIManager::OnReturn.Add(this, [this](bool closedWindow) {
        // A return that closed a window leaves the drag alone.
        if (!closedWindow) DragCancel();
    });
}

void Map::OnStart() {
    // Center() is shifted by half a cell, so with 50 cells at the origin the minimum is 0.5 - 25 =
    // -24.5, the middle of the first cell.
    sceneBounds = {Center(), {static_cast<float>(size.x), 2, static_cast<float>(size.y)}};
    // At() hands out pointers into this vector, so a later resize could leave them dangling.
    mapGrid.resize(static_cast<size_t>(size.x) * static_cast<size_t>(size.y));
    for (int i = 0; i < size.x * size.y; ++i) mapGrid[static_cast<size_t>(i)].Position = Index2Map(i);

    Ref<Camera> camera = GameCamera::Camera();
    if (!camera) camera = Camera::Main();
    if (camera) {
        ReadCamera(camera->GetObject());
        RegionsBake();
    } else {
        Log::Error("Camera is null for Map Bake.");
    }
    // Set before the event, so its listeners see IsInitialized() return true. During the first
    // OnRegionsBake it is still false.
    isBuilt = true;
    OnGridInitialized.Raise({sceneBounds.center, size.x, size.y});
}

void Map::OnDestroy() {
    if (dragUnlockCondition) dragUnlockCondition->Unsubscribe();
    drag.Stop();
    // Cleared without being called.
    dragConfirmed = dragCancelled = {};
    SetMode(MapControlMode::Normal);
    isBuilt = false;
    // Another map may have set itself as the instance already.
    if (instance == this) instance = nullptr;
}

// Needs a tilted camera, since the tangent is a divisor. At a pitch of 30 degrees it is 0.577, so
// one unit of height hides 1.73 units of ground, and a cell's diagonal of 1.414 takes a height of
// 0.816.
void Map::ReadCamera(const SceneObject& camera) {
    cameraXKoef = std::tan(camera.Rotation().ToEuler().x * DegreesToRadians);
    heightPerCell = std::abs(cameraXKoef * std::sqrt(2.0f));
    awayVector = OnGround(camera.ForwardAxis());
    rightVector = OnGround(camera.RightAxis());
    flatHeightOffset = awayVector / cameraXKoef;
}

void Map::RegionsBake() {
    // Starts afresh, so that baking again doesn't pile up old tags.
    for (Node& node : mapGrid) node.tags = Node::Tag::Normal;
    // Goes backwards, so the first region in the list is merged last.
    for (size_t i = regions.size(); i-- > 0;) {
        const Region& region = regions[i];
        const Cell first{region.x, region.y}, last{region.x + region.width - 1, region.y + region.height - 1};
        for (Node* node : GetNodesInArea(first, last)) node->tags = Node::TagsMerge(node->tags, region.tags);
    }
    OnRegionsBake.Raise();
}

Vec3 Map::Center() const { return GetObject().Position() + HalfGrid; }

bool Map::IsInBounds(Cell cell, Cell size) { return cell.x >= 0 && cell.y >= 0 && cell.x < size.x && cell.y < size.y; }

// The check must come first: on a map 50 cells wide, {50, 0} would become index 50, which is {0,
// 1}.
Node* Map::At(Cell cell) { return IsInBounds(cell) ? At(Map2Index(cell)) : nullptr; }

Node* Map::At(int index) {
    return std::cmp_less(index, mapGrid.size()) && index >= 0 ? &mapGrid[static_cast<size_t>(index)] : nullptr;
}

Cell Map::World2Map(Vec3 point) const {
    const Vec3 offset = point - sceneBounds.Minimum();
    // Rounds because the minimum is a cell's centre: offsets 0.4 and -0.4 both give cell 0. The
    // result isn't clamped to the grid.
    return {RoundToInt(offset.x), RoundToInt(offset.z)};
}

Vec3 Map::Map2World(Vec2 cell) const {
    const Vec3 first = sceneBounds.Minimum();
    return {first.x + cell.x, 0, first.z + cell.y};
}

Cell Map::WorldGrid2MapGrid(Cell cell) { return cell + instance->World2Map(HalfGrid); }

Map::CellRange Map::GetBoundingBoxLocal(const Bounds& bounds) {
    // A box from 0 to 2 becomes 0.005 to 1.995. With a minimum of -24.5 that gives cells 25 and
    // 26, while the bare edge would lie at 26.5, between two cells. Unlike GetNodesInArea, the
    // range may reach outside the map.
    const Bounds inner = WithoutEdges(bounds);
    return {instance->World2Map(inner.Minimum()), instance->World2Map(inner.Maximum())};
}

std::vector<Node*> Map::GetNodesInArea(const Bounds& bounds) {
    const Bounds inner = WithoutEdges(bounds);
    return GetNodesInArea(World2Map(inner.Minimum()), World2Map(inner.Maximum()));
}

std::vector<Node*> Map::GetNodesInArea(Cell first, Cell last) {
    std::vector<Node*> nodes;
    for (int x = std::min(last.x, size.x - 1); x >= std::max(first.x, 0); --x) {
        for (int y = std::min(last.y, size.y - 1); y >= std::max(first.y, 0); --y) nodes.push_back(At(x, y));
    }
    return nodes;
}

std::vector<Node*> Map::GetNodesAroundArea(const Bounds& bounds) {
    const std::vector<Node*> inside = GetNodesInArea(bounds);
    std::vector<Node*> ring;
    if (inside.empty()) return ring;
    // Relies on GetNodesInArea listing the highest cell first and the lowest last.
    const Cell last = inside.front()->Position, first = inside.back()->Position;
    const Cell sides = last - first + Cell{2, 2};
    Cell cell = first - Cell{1, 1};
    const auto walk = [&](Cell step, int length) {
        // Visits one cell more than it steps, so the next side starts on the same corner. Around 2
        // by 2 cells, each side has a length of 3 and lists 4 cells, 16 entries for 12 cells.
        for (int i = 0; i <= length; ++i) {
            if (Node* node = At(cell)) ring.push_back(node);
            if (i < length) cell = cell + step;
        }
    };
    walk({1, 0}, sides.x);
    walk({0, 1}, sides.y);
    walk({-1, 0}, sides.x);
    walk({0, -1}, sides.y);
    return ring;
}

}  // namespace Tolvar::SDK
