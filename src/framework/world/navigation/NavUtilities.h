#pragma once

#include <array>
#include <optional>

#include "core/Core.h"
#include "engine/navigation/Navigation.h"
#include "engine/objects/Tracked.h"

/// Finds the places on the navigation mesh where a character can stand next to a target. A target is an entity, a scene
/// object, a component, or anything else that implements `IPositionDefine`. Nothing here allocates.
namespace Tolvar::SDK::NavUtilities {

/// Standing points in order of preference: at most the entrance and one for each side.
class StandingPoints {
public:
    const Vec3* begin() const { return points.data(); }
    const Vec3* end() const { return begin() + count; }
    std::optional<Vec3> First() const { return count > 0 ? std::optional(points[0]) : std::nullopt; }
    void Add(Vec3 point) { points.at(count++) = point; }

private:
    std::array<Vec3, 5> points;
    size_t count = 0;
};

/// A point to which there is a complete path, and the length of that path.
struct Reach {
    Vec3 point;
    float length = 0;
};

enum class Prefer { First, Shortest };

/// Moves `position` onto the mesh. Returns false and leaves it unchanged if the mesh is farther than `distance`.
bool GetFreePoint(Vec3& position, int areaMask = NavFilter::AllAreas, float distance = 1);

/// Returns points half a cell outside the sides of a box: the side facing `agent` first, the opposite one last.
StandingPoints GetFreeSides(Vec3 agent, Vec3 position, Vec3 size, int areaMask = NavFilter::AllAreas);
/// Returns the target's entrance, followed by its sides, or by its position if it has no size.
StandingPoints GetFreeSides(const Tracked& target, Vec3 agent);

inline std::optional<Vec3> GetFreeSide(Vec3 agent, Vec3 position, Vec3 size, int areaMask = NavFilter::AllAreas) {
    return GetFreeSides(agent, position, size, areaMask).First();
}
inline std::optional<Vec3> GetFreeSide(const Tracked& target, Vec3 agent) {
    return GetFreeSides(target, agent).First();
}

/// Returns a standing point of `target` that `agent` can walk to. Of equally short paths the later one wins.
std::optional<Reach> GetReachable(const Tracked& target, Vec3 agent, Prefer prefer = Prefer::First,
                                  int areaMask = NavFilter::AllAreas);
/// Returns the point of the mesh within one unit of `position`, if `agent` can walk there.
std::optional<Reach> GetReachable(Vec3 position, Vec3 agent, int areaMask = NavFilter::AllAreas);

std::optional<Vec3> TryGetPosition(const Tracked& target);
std::optional<Vec3> TryGetSize(const Tracked& target);

}  // namespace Tolvar::SDK::NavUtilities
