#pragma once

#include <functional>
#include <vector>

#include "engine/animation/Spline.h"
#include "engine/events/Event.h"
#include "engine/scene/Component.h"
#include "entities/views/IEntityView.h"

namespace Engine {
class Shape;
}

namespace Tolvar::SDK {

class BezierPath;
class IVehicleMoveReactor;

/// The part of an entity's view that glides off the map and back along fixed curves, as a train does. It starts away
/// from home, at the beginning of its arrival path.
class Vehicle : public Component, public IEntityView {
public:
    static void Describe(TypeBuilder<Vehicle>& type);

    /// A curve prepared for driving.
    class PathData : public Counted {
    public:
        /// Builds the curve through `nodes`, taking the rotations from them.
        explicit PathData(const std::vector<Ref<SceneObject>>& nodes);
        /// With `curvePass` the curve goes through all `points`; otherwise they are its control points.
        PathData(std::vector<Vec3> points, bool curvePass);

        std::vector<Vec3> Path;            // The control points: the nodes, and one more at each end.
        std::vector<Quaternion> Rotation;  // One for each control point.
        float Length = 0;
        bool IsReversed = false;  // If set, the vehicle drives from the end to the start.

        Vec3 GetAtPos(float share) const { return curve.Place(share); }
        Quaternion RotationAt(float share) const;
        /// Adds `degrees` to the yaw of all rotations.
        void Rotate(float degrees);
        /// Sums the distances between the control points, without the two outer ones if `skipEdges` is set.
        void CalculateLength(bool skipEdges);

    private:
        Spline curve;
    };

    /// Raised when the vehicle has arrived at home.
    Event<> OnReturnEvent;

    /// Returns the first created vehicle of exactly this class, or null.
    static Ref<Vehicle> OfType(const Type& type);

    const Ref<EntityBase>& Owner() const { return owner; }
    /// Returns whether the vehicle is at home and can be sent.
    bool Available() const { return available; }
    bool IsMoving() const { return isMoving; }
    bool IsSpeedUp() const { return isSpeedUp; }
    bool IsGoingOut() const { return isGoingOut; }

    // Each trip begins half a second after the call and replaces the current one. -------------------------------------

    virtual void PlayFirstAppearance();
    /// Sends the vehicle away if it is at home.
    virtual void Send();
    /// Calls the vehicle home if it is away.
    void Summon();
    /// Makes the next arrival fast, and starts it if the vehicle is away.
    virtual void SpeedUp();
    /// Puts the vehicle at home at once, without raising `OnReturnEvent`.
    virtual void SummonInstant();

    void Init(EntityBase& entity, const EntityData& data) override;
    void OnCreate() override;
    void OnDestroy() override;

    /// One frame of a trip.
    struct Step {
        Vec3 previous, current;
        Vec3 future;  // Slightly ahead of `current`, according to "kInertial".
        Quaternion rotation;
    };

protected:
    virtual void Set(const Shared<PathData>& path);
    virtual void OnPathBegin(const PathData&) {}
    /// Runs after `OnPathBegin`; the trip waits for it to end.
    virtual Routine<> StartPathPrepareRoutine(Shared<PathData> path);
    /// Called after the vehicle has moved. The base class doesn't apply the rotation.
    virtual void OnMove(const Step&) {}
    /// Called at the end of a departure. By default the vehicle comes straight back.
    virtual void OnAway() { Summon(); }
    virtual void OnReturn() { OnReturnEvent.Raise(); }

    /// Turns the vehicle on the spot to face along the beginning of `path`.
    Routine<> RotateTowardPathRoutine(Shared<PathData> path, bool instant);
    /// The default easing: departures speed up and arrivals slow down.
    float EaseFunc(float start, float end, float value) const;
    static Quaternion Interp(Quaternion a, Quaternion b, float amount) { return Slerp(a, b, Clamp01(amount)); }

    std::function<float(float start, float end, float value)> PathEasing;
    Shared<PathData> PathInCache, PathOutCache, PathSpeedUpCache;
    std::vector<Ref<IVehicleMoveReactor>> Reactors;  // In the order in which they are called.
    std::vector<Ref<Shape>> Colliders;
    bool isMoving = false;  // Subclasses set it; it is cleared when a trip begins or ends.

private:
    Routine<> Drive(Shared<PathData> path);
    void MoveAlong(const PathData& path, float progress, float rate);
    void EndPath(const PathData& path);
    void EnableColliders(bool enable);

    Ref<BezierPath> pathIn, pathOut, pathSpeedUp, pathFirst;
    float speedNormal = 5, speedFast = 5;  // In world units per second.
    float kInertial = 0;                   // The look-ahead of `Step::future`, in thirtieths of a second.

    Ref<EntityBase> owner;
    bool available = false, isSpeedUp = false, isGoingOut = false;
    RoutineRef<> pathRoutine;
};

/// A component on or below a `Vehicle` that follows its trips.
class IVehicleMoveReactor {
public:
    virtual ~IVehicleMoveReactor() = default;
    virtual void PathBegin(const Vehicle::PathData& path) = 0;
    virtual void PathDone(const Vehicle::PathData& path) = 0;
    /// `parent` is the parent of the vehicle's object and may be null.
    virtual void OnMove(SceneObject* parent, const Vehicle::Step& step) = 0;
};

}  // namespace Tolvar::SDK
