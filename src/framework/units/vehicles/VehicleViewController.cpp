/*
 * Drives an object along a route in steps of fixed length, whatever the frame rate. A start event
 * makes the vehicle named rehearse the route to count its steps, then reset and begin;
 * `CalcMoving` takes the steps that are due, and `PassPoint` moves from point to point until it
 * raises the finish event, which stops the vehicle. Steering works on `Pos` and `direction`, and
 * `UpdatePosition` copies them to the object. The timeline variant leaves animated routes to a
 * sequence player and falls back to steering for the others.
 */
#include "units/vehicles/VehicleViewController.h"

#include <algorithm>

#include "engine/animation/SequencePlayer.h"
#include "engine/log/Log.h"
#include "engine/math/Rounding.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"

namespace Tolvar::SDK {

void VehicleViewController::Describe(TypeBuilder<VehicleViewController>& type) {
    type.Name("Tolvar.SDK.World.VehicleViewController")
        .Base<Component>()
        .Field("kSpeedUp", &VehicleViewController::kSpeedUp)
        .Field("routes", &VehicleViewController::routes)
        .Operation("StartRoute", &VehicleViewController::StartRoute)
        .Property("IsMove", &VehicleViewController::IsMove);
}

void VehicleViewController::OnCreate() {
    SetDirection(GetObject().ForwardAxis());
    Pos = GetObject().Position();
    VehicleController::OnStart.Add<&VehicleViewController::StartPath>(this);
    VehicleController::OnFinished.Add<&VehicleViewController::StopPath>(this);
    VehicleController::OnSpeedUp.Add<&VehicleViewController::SpeedUpPath>(this);
    VehicleController::OnWarp.Add<&VehicleViewController::WarpZeroPoint>(this);
}

// Starting and stopping -----------------------------------------------------------------------------------------------

void VehicleViewController::StartRoute(const std::string& name) {
    const auto route = routes.find(name);
    if (route == routes.end() || !route->second) return Log::Error("{} has no route \"{}\"", Name(), name);
    VehicleController::StartPath(*this, *route->second);
}

void VehicleViewController::StartPath(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    path = &route;
    // Lets `PassPoint` notice that a listener has started a route while it was raising its event.
    ++starts;
    // The rehearsal uses the same point, speed and step counters as the real trip, so
    // `ResetParams` has to follow it.
    CalcThisTimeRoute();
    ResetParams();
    // Also true for a route without points. Such a route is finished at once, as there is nothing
    // to drive to.
    if (std::ranges::none_of(route.Points(), [](const VehiclePathPoint& point) { return point.Target != nullptr; })) {
        VehicleController::Finished(*this, route);
    }
}

void VehicleViewController::StopPath(VehicleViewController& vehicle, VehiclePath&) {
    if (&vehicle != this) return;
    isMove = isSpeedUp = false;
    routeTimePassed = 0;
}

void VehicleViewController::SpeedUpPath(VehicleViewController& vehicle) {
    if (&vehicle == this) isSpeedUp = true;
}

void VehicleViewController::WarpZeroPoint(VehicleViewController& vehicle, VehiclePath& route) {
    const std::vector<VehiclePathPoint>& points = route.Points();
    if (&vehicle != this || points.empty() || !points[0].Target) return;
    Pos = points[0].Target->Position();
    // Without a second target the vehicle keeps its present heading.
    if (points.size() > 1 && points[1].Target) SetDirection(points[1].Target->Position() - Pos);
    isMove = false;
    pathPoint = 0;
    Speed = {};
    stepStart = Time::Now();
    UpdatePosition(true);
}

void VehicleViewController::ResetParams() {
    Speed = Acceleration = {};
    routeTimePassed = 0;
    isMove = true;
    // Counts time from now, so the time before the start isn't caught up in steps.
    stepStart = Time::Now();
    SetPoint(0);
}

// Route times ---------------------------------------------------------------------------------------------------------

double VehicleViewController::StepSeconds() const {
    // Speeding up shortens the steps but not the distance moved in each, so the vehicle follows
    // the same line. At 100 steps per second, a factor of 4 gives 0.0025 seconds. A factor of zero
    // or less is ignored.
    return 1.0 / kTimeToStep / (isSpeedUp && kSpeedUp > 0 ? kSpeedUp : 1);
}

int64_t VehicleViewController::TimeComeIn() const {
    return static_cast<int64_t>(StepSeconds() * static_cast<double>(routeTime - routeTimePassed));
}

int64_t VehicleViewController::CalcTimeForRoute(VehiclePath& route) {
    // Removing the listener first keeps it registered once, however often a time is calculated. It
    // is needed because `StartPath` may raise the finish event.
    VehicleController::OnFinished.Remove<&VehicleViewController::StopPath>(this);
    VehicleController::OnFinished.Add<&VehicleViewController::StopPath>(this);
    StartPath(*this, route);
    return TimeComeIn();
}

// Drives the route without events, and then restores the place where the vehicle stands.
void VehicleViewController::CalcThisTimeRoute() {
    const std::tuple start(Pos, direction, Reverse);
    ResetParams();
    routeTime = 0;
    // Adding to the index instead of subtracting from the size keeps an empty route out of the
    // loop, where the unsigned size would wrap around.
    const auto isBeforeLast = [&] { return pathPoint + 1 < path->Points().size(); };
    while (isBeforeLast()) {
        // The step limit of each point ends the loop even if the vehicle circles a target without
        // reaching it.
        if (IsFinished()) SetPoint(pathPoint + 1);
        // `SetPoint` may just have selected the last point. One without a target is passed in the
        // next round, because `IsReached` accepts it.
        if (!isBeforeLast() || !Point()->Target) continue;
        VehicleController::NextStep(*this, *Point());
        ++routeTime;
    }
    std::tie(Pos, direction, Reverse) = start;
}

// Driving -------------------------------------------------------------------------------------------------------------

const VehiclePathPoint* VehicleViewController::Point() const {
    return path && pathPoint < path->Points().size() ? &path->Points()[pathPoint] : nullptr;
}

// Accepts an index one past the last point, which makes `Point` return null and marks the end of
// the route.
void VehicleViewController::SetPoint(size_t index) {
    pathPoint = index;
    step = Point() != nullptr ? ToInt(Point()->Limit * kTimeToStep) : 0;
}

// Each call uses up one step of the point's limit, so call it once per step. A limit of 200 steps
// allows 200 calls to pass, and the next one returns true.
bool VehicleViewController::IsFinished() { return step-- < 1 || VehicleController::IsReached(*this, *Point()); }

// Returns whether there is a further point to drive to. Listeners of `OnPoint` may stop or replace
// the route; `isMove` alone wouldn't reveal a replacement, as a new start sets it again. In both
// cases `pathPoint` must not be advanced.
bool VehicleViewController::PassPoint() {
    const unsigned start = starts;
    if (Point()->Target) VehicleController::OnPoint.Raise(*this, *Point());
    if (!isMove || starts != start || !path) return false;
    SetPoint(pathPoint + 1);
    if (Point() != nullptr) return true;
    VehicleController::Finished(*this, *path);
    return false;
}

void VehicleViewController::CalcMoving() {
    while (isMove && Time::Now() - stepStart > StepSeconds()) {
        if (Point() == nullptr) {  // The route has been destroyed.
            isMove = isSpeedUp = false;
            return;
        }
        // Advancing by one step instead of jumping to the current time carries the remainder over.
        // With steps of 0.01 seconds, a frame of 0.055 takes 5 steps and leaves 0.005 for the
        // next.
        stepStart += StepSeconds();
        if (IsFinished() && !PassPoint()) return;
        if (!Point()->Target) continue;
        VehicleController::NextStep(*this, *Point());
        // Counts only steps that were driven, as the rehearsal does, so that `TimeComeIn` can
        // subtract the two.
        ++routeTimePassed;
        UpdatePosition(false);
    }
}

void VehicleViewController::UpdatePosition(bool) {
    // A simulated vehicle calculates its way without moving its object.
    if (IsSimulate) return;
    GetObject().SetPosition(Pos);
    if (direction != Vec3()) GetObject().SetRotation(Quaternion::Look(direction));
}

// TimelineVehicleViewController ---------------------------------------------------------------------------------------

void TimelineVehicleViewController::Describe(TypeBuilder<TimelineVehicleViewController>& type) {
    type.Name("Tolvar.SDK.World.TimelineVehicleViewController")
        .Base<VehicleViewController>()
        .Field("director", &TimelineVehicleViewController::director);
}

void TimelineVehicleViewController::OnCreate() {
    VehicleViewController::OnCreate();
    SetSequence(nullptr);
}

void TimelineVehicleViewController::OnEnable() {
    if (director) director->OnStopped.Add<&TimelineVehicleViewController::OnDirectorStopped>(this);
}

void TimelineVehicleViewController::OnDisable() {
    if (director) director->OnStopped.Remove<&TimelineVehicleViewController::OnDirectorStopped>(this);
}

void TimelineVehicleViewController::SetSequence(const Ref<Sequence>& sequence) {
    // Cleared before the sequence changes, so a stop reported during the change doesn't finish a
    // route.
    activePath = nullptr;
    if (director) director->SetSequence(sequence);
}

void TimelineVehicleViewController::StartPath(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    isTimelinePath = IsAnimated(route);
    SetSequence(route.TimelineAnimation());
    if (!isTimelinePath) return VehicleViewController::StartPath(vehicle, route);
    // Must come after `SetSequence`, which clears it, and before playback, whose end is reported
    // for this route.
    activePath = &route;
    isMove = true;
    director->PlayOnce();
}

void TimelineVehicleViewController::StopPath(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    if (!IsAnimated(route)) return VehicleViewController::StopPath(vehicle, route);
    // The player may already hold another route's sequence, which the end of this one must not
    // interrupt.
    if (director->GetSequence() != route.TimelineAnimation()) return;
    SetSequence(nullptr);
    isMove = isSpeedUp = false;
}

void TimelineVehicleViewController::WarpZeroPoint(VehicleViewController& vehicle, VehiclePath& route) {
    if (&vehicle != this) return;
    if (!IsAnimated(route)) return VehicleViewController::WarpZeroPoint(vehicle, route);
    // Leaves `activePath` null, so a stop during this preview raises no finish event.
    SetSequence(route.TimelineAnimation());
    isMove = false;
    director->Play();
    director->Pause();
}

void TimelineVehicleViewController::CalcMoving() {
    // The sequence moves the vehicle on an animated route, so steering must not write the position
    // as well.
    if (!isTimelinePath) VehicleViewController::CalcMoving();
}

void TimelineVehicleViewController::UpdatePosition(bool force) {
    if (!isTimelinePath) VehicleViewController::UpdatePosition(force);
}

void TimelineVehicleViewController::OnDirectorStopped() {
    // The finish event leads to `StopPath`, which clears `activePath`, so a further stop isn't
    // reported again.
    if (activePath) VehicleController::Finished(*this, *activePath);
}

}  // namespace Tolvar::SDK
