/*
 * Answers requests to show a target with a trail of markers and a camera move. A request arrives
 * at OnShowCalled, which has ShowPath build a route, by A* over the map's cells or over the
 * navigation mesh, and start LayTrail as a routine. LayTrail uses the separator's place on the
 * curve to choose and fade markers, while OnShowCalled uses the separator's cell to decide where
 * the camera goes. The current trail lives in root and animationRoutine, and PathRemoveAll ends it
 * before a new one starts.
 */
#include "exploring/guidance/PathIndicator.h"

#include <algorithm>
#include <cmath>

#include "characters/avatar/EntityAvatar.h"
#include "characters/avatar/UIEntityAvatar.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "engine/navigation/Navigation.h"
#include "engine/types/TypeBuilder.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

/// Converts between a curve's parameter, which is uniform in knots, and the fraction of its length.
class CurveRuler {
public:
    // Even a curve without knots gets four segments, so Segments() is never 0. The lengths add up
    // the straight lines between samples.
    explicit CurveRuler(const Spline& curve) {
        constexpr size_t SamplesPerKnot = 4;
        const size_t count = std::max<size_t>(curve.Knots().size(), 1) * SamplesPerKnot;
        Vec3 previous = curve.Place(0);
        for (size_t i = 1; i <= count; ++i) {
            const Vec3 point = curve.Place(static_cast<float>(i) / static_cast<float>(count));
            lengths.push_back(lengths.back() + Distance(std::exchange(previous, point), point));
        }
    }

    // Shares outside 0 to 1 pass through, so a negative separator stays negative, and a curve of
    // no length causes no division by 0. With two knots there are 8 segments, and a share of 0.3
    // is place 2.4, which lies 0.4 of the way from lengths[2] to lengths[3].
    float FractionAt(float share) const {
        if (share <= 0 || share >= 1 || lengths.back() == 0) return share;
        const float place = share * Segments();
        // Rounding could lift place to the last index, and low + 1 has to stay inside the vector.
        const size_t low = std::min(static_cast<size_t>(place), lengths.size() - 2);
        return std::lerp(lengths[low], lengths[low + 1], place - static_cast<float>(low)) / lengths.back();
    }

    // Inverts FractionAt; the fraction must not be negative. With lengths 0, 1, 3, 4, 4, a
    // fraction of 0.5 is length 2, halfway through the second of four segments, which gives 1.5 /
    // 4 = 0.375.
    float ShareAt(float fraction) const {
        const float length = fraction * lengths.back();
        // The entry found is strictly greater than length, so the division below can't be by 0
        // where samples coincide. The leading 0 in lengths keeps high[-1] valid.
        const auto high = std::ranges::upper_bound(lengths, length);
        if (high == lengths.end()) return 1;
        const float within = (length - high[-1]) / (*high - high[-1]);
        return (static_cast<float>(high - lengths.begin() - 1) + within) / Segments();
    }

private:
    float Segments() const { return static_cast<float>(lengths.size() - 1); }

    std::vector<float> lengths{0};  // from the start to each of the evenly spaced parameters
};

Ref<SceneObject> SceneObjectOfBlocker(const Ref<Tracked>& blocker) {
    // If the blocker is an IObjectGetter, its answer is final, even when it is null.
    const Ref<IObjectGetter> shown = TargetAs<IObjectGetter>(blocker);
    return shown ? shown->GetGameObject() : SceneObjectOfTarget(blocker);
}

}  // namespace

constinit Ref<PathIndicator> PathIndicator::instance;

void PathIndicator::Describe(TypeBuilder<PathIndicator>& type) {
    type.Base<Component>()
        .Field("autoSelection", &PathIndicator::autoSelection)
        .Field("tension", &PathIndicator::tension)
        .Field("pathNode", &PathIndicator::pathNode)
        .Field("pathNodeAfter", &PathIndicator::pathNodeAfter)
        .Field("pathEnd", &PathIndicator::pathEnd)
        .Field("pathEndAfter", &PathIndicator::pathEndAfter)
        .Field("pathAfterHideStartIn", &PathIndicator::pathAfterHideStartIn)
        .Field("pathAfterShowEndIn", &PathIndicator::pathAfterShowEndIn)
        .Field("keepPrefabRotation", &PathIndicator::keepPrefabRotation)
        .Field("interval", &PathIndicator::interval)
        .Field("syncWithGameCamera", &PathIndicator::syncWithGameCamera)
        .Field("delay", &PathIndicator::delay)
        .Field("destroyTime", &PathIndicator::destroyTime)
        .Field("method", &PathIndicator::method)
        .Field("garbageCost", &PathIndicator::garbageCost)
        .Field("entityCost", &PathIndicator::entityCost);
}

void PathIndicator::OnCreate() {
    instance = this;
    // The order matters: pathEndAfter falls back on pathEnd, which may itself have just fallen
    // back on pathNode.
    if (!pathEnd) pathEnd = pathNode;
    if (!pathNodeAfter) pathNodeAfter = pathNode;
    if (!pathEndAfter) pathEndAfter = pathEnd;
}

void PathIndicator::OnEnable() { ExShow::OverrideShowObject(Bind<&PathIndicator::OnShowCalled>(this)); }

void PathIndicator::OnDisable() {
    // If another indicator has become the instance since, its override has to stay.
    if (instance == this) ExShow::OverrideShowObject({});
    PathRemoveAll();
}

// Showing a target ----------------------------------------------------------------------------------------------------

void PathIndicator::ShowPath(const IPositionDefine& target) {
    if (!instance) return Log::Error("PathIndicator does not exists in scene");
    const auto* const shown = dynamic_cast<const IObjectGetter*>(&target);
    // This goes through OnShowCalled, so the camera moves as well, unlike in the other overloads.
    instance->OnShowCalled({shown != nullptr ? shown->GetGameObject() : nullptr, target.Position(), {}, {}});
}

void PathIndicator::ShowPath(Vec3 to) {
    if (EntityAvatar::Instance()) ShowPath(EntityAvatar::Instance()->Position(), to);
}

PathIndicator::Route PathIndicator::ShowPath(Vec3 from, Vec3 to) {
    // The old trail goes even if no new way is found. The route is returned even if no trail is
    // laid, because OnShowCalled needs its separator.
    PathRemoveAll();
    Route route = method == GenerationMethod::NavMesh ? BuildPathNavigation(from, to) : BuildPathAStar(from, to);
    if (pathNode && !route.curve.Knots().empty())
        animationRoutine = Start(LayTrail(route.curve, route.separatorPosition));
    return route;
}

void PathIndicator::OnShowCalled(const ExShow::Request& request) {
    if (!EntityAvatar::Instance()) return ExShow::ShowObjectDefault(request);
    MapLocking::INode* const separator = ShowPath(EntityAvatar::Instance()->Position(), request.position).separatorNode;
    const Ref<GameCamera> camera = GameCamera::Instance();
    if (!camera) return;
    if (separator == nullptr) return request.target ? camera->Follow(*request.target) : camera->Show(request.position);

    // On an A* route that reaches its target, this is the target's own cell, so the target's
    // objects can be selected too.
    for (const Ref<Tracked>& blocker : separator->EnumerateObjects(NodeFlags::Available)) {
        if (Select(blocker)) return;
    }
    camera->Show(separator->MapNode->WorldPosition());
}

// Each handler belongs to the blocker's object, so it is dropped if that is destroyed while the camera moves. It is
// added after the move has begun, because a new move first reports the end of the one that it replaces.
bool PathIndicator::Select(const Ref<Tracked>& blocker) {
    const Ref<SceneObject> shown = SceneObjectOfBlocker(blocker);
    if (autoSelection == AutoSelectionOption::UIEntityAvatar && UIEntityAvatar::Instance()) {
        const auto offer = [blocker] {
            // Time may pass before the camera arrives, so both are checked again.
            if (blocker && UIEntityAvatar::Instance()) UIEntityAvatar::Instance()->Show(blocker);
        };
        if (shown) {
            GameCamera::Instance()->Show(*shown);
            GameCamera::OnCameraReach.Add(shown.Get(), offer);
        } else {
            // Without a scene object there is no camera move to wait for, so the offer is made at
            // once.
            offer();
        }
        return true;
    }

    // This part also serves the UIEntityAvatar option when UIEntityAvatar has no instance.
    if (autoSelection == AutoSelectionOption::None || !shown || !shown->Find<IMapObject>()) return false;
    // The IClickable is looked up when the tap happens, because the object may have changed or
    // gone while the camera moved.
    const Action<> tap(shown.Get(), [shown] {
        if (const Ref<IClickable> clickable = shown ? shown->Find<IClickable>() : nullptr) clickable->OnTap();
    });
    GameCamera::Instance()->Show(*shown);
    GameCamera::OnCameraReach.Add(shown.Get(), [tap] { Delay::Call(tap); });
    return true;
}

// Routes --------------------------------------------------------------------------------------------------------------

PathIndicator::Route PathIndicator::BuildPathAStar(Vec3 from, Vec3 to) const {
    if (!Map::IsInitialized() || !MapLocking::Instance()) return {};
    Node* const start = Map::Instance()->At(from);
    const Node* const target = Map::Instance()->At(to);
    if (start == nullptr || target == nullptr) return {};
    const std::vector<Node*> path = AstarPathFinder::Calculate(*start, *target, GetObstacles(*start), GetCostMask());
    if (path.empty()) return {};

    // The spline has one knot per cell, so a cell's index divided by the last index is its
    // parameter on the curve.
    Route route{CreateSpline(path)};
    float index = 0, lastOpen = -1;
    // The walk ends at the first cell that isn't available. A locked cell on the way doesn't
    // advance lastOpen, but becomes the separator if it has objects.
    for (const Node* node : path) {
        MapLocking::INode* const cell = MapLocking::Instance()->GetNodeInfo(node->Position);
        if (!cell->IsAvailable()) break;
        if (node == target) {
            lastOpen = index;
            route.separatorNode = cell;
        } else if (HasAll(cell->IsUnlocked, NodeFlags::Available)) {
            lastOpen = index;
        } else if (cell->GetObjectCount(NodeFlags::Available) > 0) {
            route.separatorNode = cell;
        }
        ++index;
    }
    // If only the first two of five cells are open, lastOpen is 1 and the separator 1 / 4 = 0.25;
    // at the target it is 4 / 4 = 1. A path of one cell would divide by 0, so it gets 1 if that
    // cell is available and 0 if not.
    route.separatorPosition = path.size() > 1 ? lastOpen / static_cast<float>(path.size() - 1) : lastOpen + 1;
    route.isPartial = route.separatorPosition < 1;
    return route;
}

std::vector<Node*> PathIndicator::GetObstacles(const Node& start) {
    std::vector<Node*> obstacles;
    const Shared<MapLocking::Mask>& mask = MapLocking::Instance()->ObstacleMask();
    if (!mask) return obstacles;
    for (Node& node : Map::Instance()->GetNodes()) {
        if (&node != &start && mask->GetObstacleMask(node) != NodeFlags::None) obstacles.push_back(&node);
    }
    return obstacles;
}

std::vector<AstarPathFinder::Cost> PathIndicator::GetCostMask() const {
    std::vector<AstarPathFinder::Cost> costs;
    for (MapLocking::INode& cell : MapLocking::Instance()->GetAllNodes()) {
        if (HasAll(cell.ObstacleFlags, NodeFlags::Available)) continue;
        // This case comes first, so a locked cell whose objects only the map counts gets
        // entityCost instead of garbageCost. An unlocked cell without such objects gets no extra
        // cost.
        if (cell.MapNode->Count() > 0 && cell.GetObjectCount() == 0) {
            costs.emplace_back(cell.MapNode, entityCost);
        } else if (!HasAll(cell.IsUnlocked, NodeFlags::Available)) {
            costs.emplace_back(cell.MapNode, garbageCost);
        }
    }
    return costs;
}

Spline PathIndicator::CreateSpline(const std::vector<Node*>& nodes) const {
    std::vector<Vec3> knots;
    for (const Node* node : nodes) knots.push_back(node->WorldPosition());
    return Spline(std::move(knots), tension);
}

// Where the mesh ends, the search steps straight towards the target until it finds the mesh again.
PathIndicator::Route PathIndicator::BuildPathNavigation(Vec3 from, Vec3 to) const {
    // Bounds the search, since each round may advance by only one unit.
    constexpr int MostRounds = 100;
    std::vector<Vec3> knots{from};
    std::optional<size_t> partialStart;
    NavPath path;
    for (int round = 0; round < MostRounds && (to - from).SquaredLength() >= 1; ++round) {
        from.y = 0;
        // A path that ends at the last knot again brings nothing new and must not be added, so the
        // search steps on instead. The first corner is skipped because the path starts there.
        if (Navigation::FindPath(from, to, path) && path.corners.size() > 1 && path.corners.back() != knots.back()) {
            knots.insert(knots.end(), path.corners.begin() + 1, path.corners.end());
            from = knots.back();
            if (!partialStart && path.status == NavPath::Status::Partial) partialStart = knots.size() - 1;
        } else if (Distance(from, to) > 1) {
            // The step adds no knot, so the curve spans the gap directly to the next stretch of
            // mesh.
            from = from + (to - from).Normalized();
        } else {
            break;
        }
    }
    knots.push_back(to);

    // If the first partial path ends at knot 2 and the curve has four knots in the end, the
    // separator is 2 / 3.
    const float separator = partialStart ? static_cast<float>(*partialStart) / static_cast<float>(knots.size() - 1) : 1;
    Route route{Spline(std::move(knots), tension), separator, nullptr, partialStart.has_value()};
    if (MapLocking::Instance()) {
        route.separatorNode =
            MapLocking::Instance()->GetNodeInfo(Map::Instance()->World2Map(route.curve.Place(separator)));
    }
    return route;
}

// The trail -----------------------------------------------------------------------------------------------------------

void PathIndicator::PathRemoveAll() {
    // The routine has to stop first, because it adds markers under root and destroys root itself
    // when it ends.
    animationRoutine.Stop();
    if (const Ref<SceneObject> trail = std::exchange(root, nullptr)) trail->Destroy();
}

// With an interval of 1 and pathAfterHideStartIn of 4, the third marker past the separator gets 1
// - 3 / 4 = 0.25, and from the fourth on nothing is left. With pathAfterShowEndIn of 2, the last
// marker but one gets 0.5, and the greater value wins.
float PathIndicator::MarkerAlpha(int pastSeparator, int beforeEnd) const {
    if (pathAfterHideStartIn < 0 || pastSeparator <= 0) return 1;
    const auto fade = [this](int markers, float distance) {
        if (markers == 0) return 1.0f;
        return distance > 0 ? 1 - interval * static_cast<float>(markers) / distance : 0;
    };
    const float leaving = fade(pastSeparator, pathAfterHideStartIn);
    return pathAfterShowEndIn >= 0 ? std::max(leaving, fade(beforeEnd, pathAfterShowEndIn)) : leaving;
}

// The curve is taken by value, because the routine goes on after its caller has returned.
Routine<> PathIndicator::LayTrail(Spline curve, float separatorPosition) {
    constexpr float LongestWait = 0.25f, LeastInterval = 0.01f, RoundingSlack = 0.001f;
    root = &SceneObject::Create("Path", &GetObject());
    const CurveRuler ruler(curve);
    // Both ends get a marker, so there is one step fewer than markers. A length of 10.2 with an
    // interval of 1 gives 10 markers and 9 steps. The minimum of two markers keeps steps from
    // being 0 in the divisions below.
    const float steps = std::max(std::nearbyint(curve.Length() / std::max(interval, LeastInterval)), 2.0f) - 1;
    const int lastStep = static_cast<int>(steps);
    // The separator is rounded up to a marker: 0.25 of 9 steps is 2.25, so marker 3 is the last
    // open one. The slack keeps a rounding error just above a whole number from adding another.
    const int separatorIndex = static_cast<int>(std::ceil(ruler.FractionAt(separatorPosition) * steps - RoundingSlack));
    const Ref<GameCamera> camera = syncWithGameCamera ? GameCamera::Instance() : nullptr;
    // Spreads the camera's travel time to the end of the curve over the steps: 1.8 seconds over 9
    // steps is 0.2 for each.
    const float wait = camera ? std::min(LongestWait, camera->ShowDuration(curve.Place(1)) / steps) : delay;

    for (int step = 0; step <= lastStep; ++step) {
        // A marker that has faded out isn't created, but its wait below still counts, so the trail
        // keeps its pace.
        if (const float alpha = MarkerAlpha(step - separatorIndex, lastStep - step); alpha > 0) {
            const bool isOpen = step <= separatorIndex;
            const Ref<PathIndicatorNode> model =
                step == lastStep ? (isOpen ? pathEnd : pathEndAfter) : (isOpen ? pathNode : pathNodeAfter);
            // Knots may be unevenly spaced, so equal steps in length have to be converted to the
            // curve's own parameter.
            const float share = ruler.ShareAt(static_cast<float>(step) / steps);
            SceneObject& copy = model->GetObject().Copy(root.Get());
            copy.SetPosition(curve.Place(share));
            if (!keepPrefabRotation) copy.SetRotation(Quaternion::Look(curve.Tangent(share), curve.Up(share)));
            copy.SetActive(true);
            PathIndicatorNode& marker = *copy.Find<PathIndicatorNode>();
            // The fade scales the opacity that the model already has.
            marker.SetAlpha(marker.Alpha() * alpha);
            marker.DestroyIn(destroyTime);
        }
        co_await Seconds(wait);
    }
    // The last marker gets its full life before the root goes. Clearing root here leaves nothing
    // for PathRemoveAll to destroy again.
    co_await Seconds(destroyTime);
    std::exchange(root, nullptr)->Destroy();
}

}  // namespace Tolvar::SDK
