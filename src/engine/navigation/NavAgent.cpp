/*
 * Leads an agent from corner to corner of a path and keeps the proposed place in nextPosition.
 * SetDestination finds the path; each Step then replans if needed, measures the way left and lets
 * Advance use up the stride, with Sidestep bending it around other agents. A path counts as
 * present while corner lies within its list, so clearing the corners ends the walk.
 */
#include "engine/navigation/NavAgent.h"

#include "engine/navigation/NavSurface.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Engine {

namespace {

Vec3 AtGroundLevel(Vec3 point) { return {point.x, 0, point.z}; }

// Versions of meshes start at 1, so 0 can stand for no mesh and differs from that of any mesh.
uint64_t LiveVersion(int agentType) {
    const NavMesh* mesh = NavSurface::LiveMesh(agentType);
    return mesh != nullptr ? mesh->Version() : 0;
}

/// Limits the number of agents that look for a new path in one frame, because a change of the mesh concerns them all.
bool TakeTurnToReroute() {
    constexpr int PerFrame = 12;
    static std::pair<uint64_t, double> frame;
    static int taken = 0;
    const std::pair now(Time::FrameNumber(), Time::RealNow());
    // The first call in a new frame restarts the count. The thirteenth caller gets false, keeps
    // walking its old path and asks again in its next step.
    if (std::exchange(frame, now) != now) taken = 0;
    return ++taken <= PerFrame;
}

}  // namespace

void NavAgent::Describe(TypeBuilder<NavAgent>& type) {
    type.Name("NavAgent")
        .Base<Component>()
        .Field("speed", &NavAgent::Speed)
        .Field("radius", &NavAgent::Radius)
        .Field("height", &NavAgent::Height)
        .Field("stoppingDistance", &NavAgent::StoppingDistance)
        .Field("areaMask", &NavAgent::AreaMask)
        .Field("agentType", &NavAgent::AgentType)
        .Field("avoidsOthers", &NavAgent::AvoidsOthers);
}

void NavAgent::OnEnable() {
    all.push_back(this);
    nextPosition = AtGroundLevel(GetObject().Position());
    path.corners.reserve(32);
}

// Sidestep follows the pointers in this list, so a disabled agent must leave it.
void NavAgent::OnDisable() {
    std::erase(all, this);
    Stop();
}

std::optional<Vec3> NavAgent::FindMesh(Vec3 position) const {
    return Navigation::Nearest(position, 2 * Height, Filter());
}

bool NavAgent::Warp(Vec3 position) {
    Stop();
    nextPosition = AtGroundLevel(position);
    return FindMesh(position).has_value();
}

bool NavAgent::SetDestination(Vec3 destination) {
    goal = destination;
    nextPosition = AtGroundLevel(GetObject().Position());
    corner = 0;
    const std::optional<Vec3> start = FindMesh(nextPosition);  // This may build missing parts of the mesh.
    // Read after FindMesh, since tiles built there raise the version and the fresh path would
    // count as outdated at once.
    meshVersion = LiveVersion(AgentType);
    if (start && Navigation::FindPath(*start, goal, path, Filter())) return true;
    Stop();
    return false;
}

void NavAgent::Stop() {
    path.corners.clear();
    velocity = {};
}

bool NavAgent::IsPathPending() const { return HasPath() && meshVersion != LiveVersion(AgentType); }

float NavAgent::RemainingDistance() const {
    float distance = 0;
    Vec3 from = nextPosition;
    // Each corner becomes the start of the next leg: from (0, 0, 0) over (3, 0, 0) to (3, 0, 4)
    // gives 3 + 4 = 7.
    for (size_t i = corner; i < path.corners.size(); ++i) {
        distance += Distance(std::exchange(from, path.corners[i]), path.corners[i]);
    }
    return distance;
}

void NavAgent::Step(float seconds) {
    constexpr float Teleported = 0.5f;
    if (!HasPath()) {
        velocity = {};
        return;
    }
    const bool wasMoved = Distance(AtGroundLevel(GetObject().Position()), nextPosition) > Teleported;
    // An object found more than 0.5 away from the proposed place replans at once, without using up
    // a turn.
    if ((wasMoved || (IsPathPending() && TakeTurnToReroute())) && !SetDestination(goal)) return;
    if (seconds <= 0) return;

    const Vec3 before = nextPosition;
    const float left = RemainingDistance() - StoppingDistance, stride = Speed * seconds;
    // With 5 units to go, a stopping distance of 1 and a stride of 3.5, this step covers 3.5 and
    // the next one 0.5. If the agent is already close enough, the value is negative and it stays
    // put.
    Advance(std::min(stride, left));
    velocity = (nextPosition - before) / seconds;
    // Stop would also erase the velocity of this last step.
    if (stride >= left) path.corners.clear();
}

void NavAgent::Advance(float distance) {
    for (; distance > 0 && HasPath(); ++corner) {
        const Vec3 target = path.corners[corner];
        const float gap = Distance(nextPosition, target);
        if (gap <= distance) {
            nextPosition = target;
            distance -= gap;
            continue;
        }
        // Close to a corner the agent keeps its course; otherwise another agent standing there would block it for good.
        const Vec3 heading = (target - nextPosition) / gap;
        // Here gap exceeds a positive distance, so the division above is never by zero.
        const Vec3 side = AvoidsOthers && gap > 2 * Radius + distance ? Sidestep(heading) : Vec3();
        const Vec3 aside = nextPosition + (heading + side).Normalized() * distance;
        const bool stepsAside = side != Vec3() && Navigation::IsClear(aside, target, Filter());
        nextPosition = stepsAside ? aside : nextPosition + heading * distance;
        return;
    }
}

Vec3 NavAgent::Sidestep(Vec3 heading) const {
    const Vec3 right{heading.z, 0, -heading.x};
    float nearest = 4 * Radius;  // The distance that the agent looks ahead.
    Vec3 side;
    for (const NavAgent* other : all) {
        const Vec3 offset = other->nextPosition - nextPosition;
        const float ahead = Dot(offset, heading), across = Dot(offset, right);
        // The agent itself is in the list too, but its offset is zero, so it drops out as not
        // being ahead.
        if (ahead <= 0 || ahead >= nearest || std::abs(across) >= Radius + other->Radius) continue;
        nearest = ahead;
        side = across > 0.01f ? -right : right;  // Two agents that meet head-on both keep right.
    }
    return side;
}

}  // namespace Engine
