/*
 * Finds places beside a target that lie on the mesh and, if asked, have a complete path from the
 * agent. `GetFreeSides` takes the entrance, position and size from the target, proposes a point
 * for each side of its box and keeps those that `GetFreePoint` can move onto the mesh.
 * `GetReachable` tries these points in their order of preference and measures the path to each.
 */
#include "world/navigation/NavUtilities.h"

#include "core/Interfaces.h"
#include "engine/scene/SceneObject.h"
#include "world/navigation/IGotEntrance.h"

namespace Tolvar::SDK::NavUtilities {

namespace {

// A component stands for the object it belongs to. The result is null for a target that is neither
// a component nor an object.
const SceneObject* SceneObjectOf(const Tracked& target) {
    if (const auto* component = dynamic_cast<const Component*>(&target)) return &component->GetObject();
    return dynamic_cast<const SceneObject*>(&target);
}

bool AddIfFree(StandingPoints& points, Vec3 point, int areaMask = NavFilter::AllAreas) {
    // This moves the local copy of `point`, so the stored point can lie up to one unit from the
    // proposed one.
    if (!GetFreePoint(point, areaMask)) return false;
    points.Add(point);
    return true;
}

std::optional<Reach> CompletePath(Vec3 from, Vec3 to, int areaMask) {
    // The path is reused by all calls to avoid allocations, so calls must not overlap.
    static NavPath path;
    Navigation::FindPath(from, to, path, areaMask);
    // A path that ends short of the goal counts as no path.
    return path.status == NavPath::Status::Complete ? std::optional(Reach{to, path.Length()}) : std::nullopt;
}

}  // namespace

bool GetFreePoint(Vec3& position, int areaMask, float distance) {
    const std::optional<Vec3> nearest = Navigation::Nearest(position, distance, areaMask);
    position = nearest.value_or(position);
    return nearest.has_value();
}

StandingPoints GetFreeSides(Vec3 agent, Vec3 position, Vec3 size, int areaMask) {
    const Vec3 toAgent = agent - position, half = size / 2;
    const auto sign = [](float value) { return value > 0 ? 1.0f : -1.0f; };
    const Vec3 facing = std::abs(toAgent.x) > std::abs(toAgent.z) ? Right * sign(toAgent.x) : Forward * sign(toAgent.z);
    Vec3 nearer{facing.z, 0, -facing.x};
    // If the agent is at (3, 0, -1) from the centre, `facing` is +x and `nearer` is -z, so the
    // sides are tried in the order +x, -z, +z, -x.
    if (Dot(nearer, toAgent) < 0) nearer = -nearer;

    StandingPoints points;
    for (const Vec3 side : {facing, nearer, -nearer, -facing}) {
        const Vec3 middle = position + side * (half + Vec3{0.5f, 0, 0.5f}), along{side.z, 0, -side.x};
        // The point follows the agent along the side, but keeps away from the corners.
        const float reach = std::abs(Dot(along, half)) * 0.4f - 0.4f, offset = Dot(along, toAgent);
        // On a side 4 long, `reach` is 2 * 0.4 - 0.4 = 0.4: an agent 3 off the middle gets a shift
        // of 0.4, and one 0.2 off gets 0.2.
        const float shift = offset < -reach ? -reach : std::min(offset, reach);
        // The middle is tried only if the shifted point fails, so each side adds at most one point
        // and the array of five has room for the entrance too.
        if (!AddIfFree(points, middle + along * shift, areaMask)) AddIfFree(points, middle, areaMask);
    }
    return points;
}

StandingPoints GetFreeSides(const Tracked& target, Vec3 agent) {
    StandingPoints points;
    if (const auto* building = dynamic_cast<const IGotEntrance*>(&target)) {
        if (const std::optional<Vec3> entrance = building->Entrance()) AddIfFree(points, *entrance);
    }
    const std::optional<Vec3> position = TryGetPosition(target), size = TryGetSize(target);
    if (position && size) {
        for (const Vec3 point : GetFreeSides(agent, *position, *size)) points.Add(point);
    } else if (position) {
        AddIfFree(points, *position);
    }
    return points;
}

std::optional<Reach> GetReachable(const Tracked& target, Vec3 agent, Prefer prefer, int areaMask) {
    std::optional<Reach> best;
    // The points are sought in all areas; `areaMask` limits only the path.
    for (const Vec3 point : GetFreeSides(target, agent)) {
        const std::optional<Reach> reach = CompletePath(agent, point, areaMask);
        if (reach && prefer == Prefer::First) return reach;
        if (reach && (!best || reach->length <= best->length)) best = reach;
    }
    return best;
}

std::optional<Reach> GetReachable(Vec3 position, Vec3 agent, int areaMask) {
    // The result doesn't matter here: with no mesh nearby the position stays as it is, and the
    // path search decides.
    GetFreePoint(position);
    return CompletePath(agent, position, areaMask);
}

std::optional<Vec3> TryGetPosition(const Tracked& target) {
    if (const auto* placed = dynamic_cast<const IPositionDefine*>(&target)) return placed->Position();
    const SceneObject* object = SceneObjectOf(target);
    return object != nullptr ? std::optional(object->Position()) : std::nullopt;
}

std::optional<Vec3> TryGetSize(const Tracked& target) {
    const auto* sized = dynamic_cast<const ISizeDefine*>(&target);
    if (const SceneObject* object = SceneObjectOf(target); sized == nullptr && object != nullptr) {
        // The target's own size comes first. Otherwise its object is searched for something that
        // defines one.
        sized = object->Find<ISizeDefine>().Get();
    }
    return sized != nullptr ? std::optional(sized->Size()) : std::nullopt;
}

}  // namespace Tolvar::SDK::NavUtilities
