#pragma once

#include "core/Core.h"
#include "engine/graphs/GraphNode.h"
#include "engine/math/Math.h"

namespace Engine {
class Shape;
}

namespace Tolvar::SDK {

class Unit;

/// A component on or below a target that says where an approaching unit should stand.
class IGotOffset {
public:
    virtual ~IGotOffset() = default;
    /// Returns the place relative to the target.
    virtual Vec3 Offset() const = 0;
    /// Returns the degrees by which the unit may deviate from that direction.
    virtual float OffsetRange() const = 0;
};

/// A component on a unit's object that does the walking for `Approach`.
class IUnitApproachHandle {
public:
    virtual ~IUnitApproachHandle() = default;
    virtual bool ApproachTo(Vec3 point) = 0;
};

/// A graph node that walks a unit up to a target and turns it to face the target.
class Approach final : public LatentNode {
public:
    static void Describe(TypeBuilder<Approach>& type);

    /// Chooses the side of the target on which the unit stops.
    enum class Types : int { BasedOnTarget, BasedOnAgent, Fixed, Auto };

    /// If set, the player's avatar makes this walk before the graph of a tapped event starts.
    bool UseSoftApproach = true;

    /// Returns the walk as a routine, for callers that run it outside the graph.
    Routine<> Invoke(Ref<SceneObject> goal, Ref<Unit> walker);

private:
    Routine<> Run() override;
    Vec3 Destination(const SceneObject& goal, Vec3 from) const;

    GraphParameter<Ref<SceneObject>> target, agent;
    float distance = 1;
    Types approachType = Types::Auto;
    Vec3 approachDirection{-1, 0, 0};
};

}  // namespace Tolvar::SDK
