#pragma once

#include <map>

#include "units/vehicles/VehicleController.h"

namespace Engine {
class SequencePlayer;
}

namespace Tolvar::SDK {

/// Drives its object along the steering points of a `VehiclePath`, in fixed steps. Start a route through
/// `VehicleController`, so that other listeners learn of it.
class VehicleViewController : public Component {
public:
    static void Describe(TypeBuilder<VehicleViewController>& type);

    /// The number of steps per second at normal speed.
    static constexpr int kTimeToStep = 100;

    // The state of motion, which `VehicleController` advances ---------------------------------------------------------

    Vec3 Pos, Speed;
    Vec3 Acceleration, DifDirection;  // The changes of `Speed` and of the direction in the last step.
    bool Reverse = false;
    bool IsSimulate = false;  // If set, the object itself is never moved.

    Vec3 Direction() const { return direction; }
    void SetDirection(Vec3 heading) { direction = heading.Normalized(); }

    // The current route -----------------------------------------------------------------------------------------------

    bool IsMove() const { return isMove; }
    bool IsSpeedUp() const { return isSpeedUp; }
    /// Returns the number of steps from the start until the last point becomes the target.
    int64_t RouteTime() const { return routeTime; }
    int64_t RouteTimePassed() const { return routeTimePassed; }
    /// Returns the whole seconds left of `RouteTime`.
    int64_t TimeComeIn() const;
    /// Starts `route` without raising the start event and returns its duration in whole seconds.
    int64_t CalcTimeForRoute(VehiclePath& route);
    /// Starts one of the routes listed in the data. This is for designer events and scripts.
    void StartRoute(const std::string& name);

    // Handlers of the events of `VehicleController`. They do nothing unless `vehicle` is this view. -------------------

    virtual void StartPath(VehicleViewController& vehicle, VehiclePath& route);
    virtual void StopPath(VehicleViewController& vehicle, VehiclePath& route);
    virtual void SpeedUpPath(VehicleViewController& vehicle);
    virtual void WarpZeroPoint(VehicleViewController& vehicle, VehiclePath& route);

    void OnCreate() override;
    void OnUpdate() override { CalcMoving(); }

protected:
    /// Takes all steps that are due.
    virtual void CalcMoving();
    /// Applies the position and direction to the object. `force` is set after a warp.
    virtual void UpdatePosition(bool force);

    bool isMove = false, isSpeedUp = false;

private:
    double StepSeconds() const;
    /// Returns the current point, or null past the end of the route.
    const VehiclePathPoint* Point() const;
    void SetPoint(size_t index);
    void ResetParams();
    void CalcThisTimeRoute();
    /// Counts one step against the current point's limit and returns whether the point is done.
    bool IsFinished();
    /// Reports the current point and goes on to the next. Returns false if that ends or replaces the route.
    bool PassPoint();

    float kSpeedUp = 10;
    std::map<std::string, Ref<VehiclePath>> routes;

    Ref<VehiclePath> path;
    size_t pathPoint = 0;
    int step = 0;          // The steps left until the current point counts as reached.
    double stepStart = 0;  // The game time of the last step.
    Vec3 direction = Forward;
    int64_t routeTime = 0, routeTimePassed = 0;
    unsigned starts = 0;  // Counts the routes started, to notice a listener that starts another one.
};

/// A vehicle that plays a route's sequence if it has one, and steers otherwise.
class TimelineVehicleViewController : public VehicleViewController {
public:
    static void Describe(TypeBuilder<TimelineVehicleViewController>& type);

    void StartPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void StopPath(VehicleViewController& vehicle, VehiclePath& route) override;
    void WarpZeroPoint(VehicleViewController& vehicle, VehiclePath& route) override;

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    void CalcMoving() override;
    void UpdatePosition(bool force) override;

private:
    bool IsAnimated(const VehiclePath& route) const { return route.IsTimeline() && director; }
    /// Replaces the director's sequence without reporting the old route as finished.
    void SetSequence(const Ref<Sequence>& sequence);
    void OnDirectorStopped();

    Ref<SequencePlayer> director;
    Ref<VehiclePath> activePath;  // The route whose sequence is playing.
    bool isTimelinePath = false;
};

}  // namespace Tolvar::SDK
