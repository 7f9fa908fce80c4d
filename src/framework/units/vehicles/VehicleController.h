#pragma once

#include "engine/events/Event.h"
#include "units/vehicles/VehiclePath.h"

namespace Tolvar::SDK {

class VehicleViewController;

/// The steering model of vehicles, and the events through which their routes are started and reported. Every view
/// listens to the events and reacts when it is the vehicle named.
class VehicleController {
public:
    /// The share of its speed by which a vehicle moves in one step.
    static constexpr float k = 0.001f;

    static StaticEvent<VehicleViewController&, VehiclePath&> OnStart, OnFinished, OnWarp;
    static StaticEvent<VehicleViewController&, const VehiclePathPoint&> OnPoint;
    static StaticEvent<VehicleViewController&> OnSpeedUp;

    static void StartPath(VehicleViewController& vehicle, VehiclePath& path) { OnStart.Raise(vehicle, path); }
    static void Finished(VehicleViewController& vehicle, VehiclePath& path) { OnFinished.Raise(vehicle, path); }
    static void SpeedUp(VehicleViewController& vehicle) { OnSpeedUp.Raise(vehicle); }
    /// Puts the vehicle at the start of the path.
    static void Warp(VehicleViewController& vehicle, VehiclePath& path) { OnWarp.Raise(vehicle, path); }

    /// Turns, accelerates or brakes, and moves the vehicle by one step. The point must have a target.
    static void NextStep(VehicleViewController& vehicle, const VehiclePathPoint& point);
    static void Rotate(VehicleViewController& vehicle, const VehiclePathPoint& point);
    static void Accelerate(VehicleViewController& vehicle, const VehiclePathPoint& point);
    static void Break(VehicleViewController& vehicle, const VehiclePathPoint& point);

    /// Returns whether the vehicle is close enough to the point, has just passed it, or has nothing to steer to.
    static bool IsReached(const VehicleViewController& vehicle, const VehiclePathPoint& point);

    /// Simulates the path with a hidden vehicle and returns its duration in whole seconds.
    static int64_t CalcTimeForRoute(VehiclePath& path, const VehicleViewController& vehicle);

private:
    static VehicleViewController& dummyController();
};

}  // namespace Tolvar::SDK
