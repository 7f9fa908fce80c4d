/*
 * Moves a vehicle one fixed step at a time. `NextStep` turns the heading towards the point's
 * target, changes the velocity along the new heading and then adds it to the position, keeping the
 * state in the vehicle passed in. `IsReached` is a separate test for callers, which choose the
 * next point themselves. Durations come from running the same steps with one shared dummy.
 */
#include "units/vehicles/VehicleController.h"

#include "engine/scene/SceneObject.h"
#include "units/vehicles/VehicleViewController.h"

namespace Tolvar::SDK {

namespace {

/// Turns the unit vector `from` towards `to` by at most `radians`.
Vec3 RotateTowards(Vec3 from, Vec3 to, float radians) {
    to = to.Normalized();
    // A vehicle exactly on its target has no direction to turn to and keeps its heading.
    if (to == Vec3()) return from;
    const Vec3 axis = Cross(from, to);
    // A remaining angle within the limit is taken whole, so the heading doesn't swing past the
    // target.
    if (std::atan2(axis.Length(), Dot(from, to)) <= radians) return to;
    // Opposite vectors span no plane; a vehicle then turns on the ground.
    const Vec3 unitAxis = axis.Normalized();
    return Quaternion::AxisAngle(unitAxis == Vec3() ? Up : unitAxis, radians * RadiansToDegrees) * from;
}

}  // namespace

constinit StaticEvent<VehicleViewController&, VehiclePath&> VehicleController::OnStart, VehicleController::OnFinished,
    VehicleController::OnWarp;
constinit StaticEvent<VehicleViewController&, const VehiclePathPoint&> VehicleController::OnPoint;
constinit StaticEvent<VehicleViewController&> VehicleController::OnSpeedUp;

void VehicleController::NextStep(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    const Vec3 oldSpeed = vehicle.Speed, oldDirection = vehicle.Direction();
    Rotate(vehicle, point);
    // `Reverse` still holds the previous step's value here. Without it, a vehicle rolling against
    // its heading goes to `Accelerate`, which pushes it forwards.
    const bool isTooFast =
        std::abs(point.Speed) < vehicle.Speed.Length() && (vehicle.Reverse || Dot(oldSpeed, vehicle.Direction()) > 0);
    if (point.UseHardBreaking && isTooFast) {
        Break(vehicle, point);
    } else {
        Accelerate(vehicle, point);
    }
    vehicle.Acceleration = vehicle.Speed - oldSpeed;
    vehicle.DifDirection = vehicle.Direction() - oldDirection;
    vehicle.Pos += vehicle.Speed * k;
}

void VehicleController::Rotate(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    float limit = point.AngleAccelerate;
    // With the defaults and a speed of 5 the limit is min(10, 5 * 1) = 5, which makes 0.005
    // radians in one step. At a standstill it is 0 unless the point is independent.
    if (!point.Independent) limit = std::min(limit, vehicle.Speed.Length() * point.AngleFromSpeed);
    const Vec3 way = point.Target->Position() - vehicle.Pos;
    vehicle.SetDirection(RotateTowards(vehicle.Direction(), vehicle.Reverse ? -way : way, limit * k));
}

void VehicleController::Accelerate(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    vehicle.Reverse = point.Speed < 0;
    const Vec3 travel = vehicle.Reverse ? -vehicle.Direction() : vehicle.Direction();
    const float wanted = std::abs(point.Speed);
    const bool rollsBack = !vehicle.Reverse && Dot(vehicle.Speed, travel) < 0;
    const bool brakes = !rollsBack && vehicle.Speed.Length() > wanted;

    const Vec3 push = travel * (brakes ? -point.Accelerate : point.Accelerate);
    const float pushed = (vehicle.Speed + push).Length();
    // Gives only the direction of the new velocity. Using the length of `push` keeps the pull
    // towards `travel` even while braking.
    const Vec3 steered = vehicle.Speed + travel * (push.Length() * (point.HardControl + 1));
    // The bounds stop at the wanted speed. For 5 and a rate of 1, braking from 8 gives max(5, 7) =
    // 7, and accelerating from 4.5 gives min(5, 5.5) = 5.
    vehicle.Speed = steered.Normalized() * (brakes ? std::max(wanted, pushed) : std::min(wanted, pushed));
}

void VehicleController::Break(VehicleViewController& vehicle, const VehiclePathPoint& point) {
    vehicle.Reverse = point.Speed < 0;
    vehicle.Speed = vehicle.Speed.Normalized() * std::max(vehicle.Speed.Length() - point.Breaking(), 0.0f);
}

bool VehicleController::IsReached(const VehicleViewController& vehicle, const VehiclePathPoint& point) {
    constexpr float PassingDegrees = 30;
    if (!point.Target) return true;
    const Vec3 away = vehicle.Pos - point.Target->Position();
    const float distance = away.Length(), speed = vehicle.Speed.Length();
    // True if the velocity points within 30 degrees of straight away from the target. Together
    // with a distance below one step's length, this catches a point that was just overshot.
    const bool movesAway = Dot(vehicle.Speed, away) >= speed * distance * std::cos(PassingDegrees * DegreesToRadians);
    return distance < point.Tolerance || (movesAway && distance < speed * k);
}

VehicleViewController& VehicleController::dummyController() {
    static constinit Ref<VehicleViewController> dummy;
    if (!dummy) dummy = &SceneObject::Create("transportDummy").Add<VehicleViewController>();
    return *dummy;
}

int64_t VehicleController::CalcTimeForRoute(VehiclePath& path, const VehicleViewController& vehicle) {
    VehicleViewController& dummy = dummyController();
    dummy.IsSimulate = true;
    dummy.GetObject().SetParent(vehicle.GetObject().Parent());
    return dummy.CalcTimeForRoute(path);
}

}  // namespace Tolvar::SDK
