#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Sequence;
}

namespace Tolvar::SDK {

/// One point of a route, with the rules for driving towards it. A vehicle takes 100 steps per second, and speeds and
/// angles are given per 1000 steps, so a speed of 10 is one world unit per second.
struct VehiclePathPoint {
    static void Describe(TypeBuilder<VehiclePathPoint>& type);

    /// Returns the point's own name, otherwise that of its target, otherwise "Empty".
    std::string Name() const;
    /// Hard braking uses the same rate as accelerating.
    float Breaking() const { return Accelerate; }

    std::string name;
    Ref<SceneObject> Target;       // A point without a target is skipped.
    float Speed = 5;               // A negative speed drives backwards.
    float Accelerate = 1;          // The change of speed per step.
    float AngleAccelerate = 10;    // The turning limit, in radians.
    bool Independent = false;      // If set, `AngleFromSpeed` doesn't apply and a standing vehicle can turn.
    float AngleFromSpeed = 1;      // The turning limit per unit of speed; the inverse of the turning radius.
    bool UseHardBreaking = false;  // Brake in a straight line while the vehicle is too fast.
    float HardControl = 10;        // How strongly the velocity is pulled towards the heading.
    float Tolerance = 0.5f;        // The distance at which the point counts as reached.
    float Limit = 2;               // The seconds after which the point counts as reached in any case.
};

/// A route for a `VehicleViewController`: steering points, or a sequence that animates the whole trip.
class VehiclePath final : public Component {
public:
    static void Describe(TypeBuilder<VehiclePath>& type);

    const std::vector<VehiclePathPoint>& Points() const { return points; }
    const Ref<Sequence>& TimelineAnimation() const { return timelineAnimation; }
    bool IsTimeline() const { return static_cast<bool>(timelineAnimation); }
    /// Returns the sequence's length, or the designer's estimate for steering points, in whole seconds.
    int64_t TimeForRoute() const;

private:
    Color color;  // For tools that draw the route.
    std::vector<VehiclePathPoint> points;
    Ref<Sequence> timelineAnimation;
    int64_t timeForRoute = 0;
};

}  // namespace Tolvar::SDK
