#pragma once

#include "engine/navigation/Navigation.h"
#include "engine/scene/Component.h"

namespace Engine {

/// Proposes the steps of a walk over the navigation mesh. The agent never moves its object: the owner calls `Step` and
/// then moves to `NextPosition`. The agent finds a new way when the mesh changes, and leads off a spot that has been
/// built over.
class NavAgent final : public Component {
public:
    static void Describe(TypeBuilder<NavAgent>& type);

    float Speed = 3.5f;   // In world units per second.
    float Radius = 0.5f;  // Other agents try to keep this far away.
    float Height = 2;     // The agent finds its way back to the mesh from twice this distance.
    float StoppingDistance = 0;
    int AreaMask = NavFilter::AllAreas;
    int AgentType = 0;
    bool AvoidsOthers = true;  // If set, the agent steps aside for other agents.

    NavFilter Filter() const { return {AreaMask, AgentType}; }
    /// Returns the nearest point of the mesh that the agent can get to from `position`.
    std::optional<Vec3> FindMesh(Vec3 position) const;

    /// Ends the walk and puts the agent at `position`. Returns whether the mesh is within reach there.
    bool Warp(Vec3 position);
    /// Starts a walk from the object's position to `destination`, or as close to it as possible. If there is no path,
    /// the agent stops and false is returned.
    bool SetDestination(Vec3 destination);
    void Stop();
    /// Advances `NextPosition` along the path.
    void Step(float seconds);

    Vec3 NextPosition() const { return nextPosition; }
    /// Returns the velocity of the last step.
    Vec3 Velocity() const { return velocity; }
    bool HasPath() const { return corner < path.corners.size(); }
    /// Returns whether the mesh has changed and the agent is waiting for its turn to look for a new path.
    bool IsPathPending() const;
    float RemainingDistance() const;

    void OnEnable() override;
    void OnDisable() override;

private:
    /// Returns the sideways direction in which to avoid the nearest agent ahead, or zero.
    Vec3 Sidestep(Vec3 heading) const;
    void Advance(float distance);

    static inline std::vector<NavAgent*> all;

    Vec3 nextPosition, velocity, goal;
    NavPath path;
    size_t corner = 0;         // The index of the corner that the agent is heading for.
    uint64_t meshVersion = 0;  // That of the mesh on which the path was found.
};

}  // namespace Engine
