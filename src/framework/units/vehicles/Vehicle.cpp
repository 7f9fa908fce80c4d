/*
 * Drives a vehicle along prepared curves, away from its place and back, and records whether it is
 * available. An order such as `Send` or `Summon` sets the direction and hands a path to `Set`,
 * which restarts the one driving routine. `Drive` then raises the progress from 0 to 1,
 * `MoveAlong` places the vehicle for each value, and `EndPath` settles the state. Reactors below
 * the vehicle hear of the beginning, the steps and the end of a drive. A table shared by all
 * vehicles finds one by its exact type.
 */
#include "units/vehicles/Vehicle.h"

#include <algorithm>
#include <span>
#include <unordered_map>

#include "engine/animation/Ease.h"
#include "engine/log/Log.h"
#include "engine/physics/Shape.h"
#include "engine/time/Time.h"
#include "entities/base/EntityBase.h"
#include "presentation/behaviours/BezierPath.h"

namespace Tolvar::SDK {

namespace {

std::unordered_map<const Type*, Ref<Vehicle>>& Vehicles() {
    // Created on first use, so it doesn't depend on the initialization order of other globals.
    static std::unordered_map<const Type*, Ref<Vehicle>> vehicles;
    return vehicles;
}

std::vector<Vec3> PositionsOf(const std::vector<Ref<SceneObject>>& nodes) {
    std::vector<Vec3> positions;
    for (const Ref<SceneObject>& node : nodes) positions.push_back(node->Position());
    return positions;
}

/// Interpolates in a list of rotations, each of which takes an equal part of the range from 0 to 1.
Quaternion RotationAlong(std::span<const Quaternion> rotations, float share) {
    // Has to come first, since `size() - 1` would wrap around for an empty list.
    if (rotations.empty()) return {};
    const float place = Clamp01(share) * static_cast<float>(rotations.size());
    const size_t last = rotations.size() - 1, index = std::min(static_cast<size_t>(place), last);
    // With four rotations, a share of 0.6 gives place 2.4, which is 40% of the way from the third
    // to the fourth. In the last quarter both ends are the fourth rotation, so it simply holds.
    return Slerp(rotations[index], rotations[std::min(index + 1, last)], place - static_cast<float>(index));
}

Shared<Vehicle::PathData> Prepare(const Ref<BezierPath>& path) {
    // Null stands for a missing or empty path; `OnCreate` replaces it with a fallback where there
    // is one.
    return path && path->Count() > 0 ? MakeShared<Vehicle::PathData>(path->Nodes()) : nullptr;
}

}  // namespace

// PathData ------------------------------------------------------------------------------------------------------------

Vehicle::PathData::PathData(std::vector<Vec3> points, bool curvePass)
    : Path(curvePass ? Spline::ControlPoints(std::move(points)) : std::move(points)),
      Rotation(Path.size()),
      curve(Spline::FromControlPoints(Path)) {
    CalculateLength(curvePass);
}

Vehicle::PathData::PathData(const std::vector<Ref<SceneObject>>& nodes) : PathData(PositionsOf(nodes), true) {
    std::vector<Quaternion> ofNodes;
    for (const Ref<SceneObject>& node : nodes) ofNodes.push_back(node->Rotation());
    for (size_t i = 0; i < Rotation.size(); ++i) {
        // Spreads the node rotations over the path points, whose number may differ. With two nodes
        // and four points, the second point has share 1/3 and lies two thirds of the way between
        // the two rotations.
        Rotation[i] = RotationAlong(ofNodes, static_cast<float>(i) / static_cast<float>(Rotation.size() - 1));
    }
}

Quaternion Vehicle::PathData::RotationAt(float share) const { return RotationAlong(Rotation, share); }

void Vehicle::PathData::Rotate(float degrees) {
    // Multiplying from the left turns everything around the common vertical axis rather than
    // around each rotation's own.
    for (Quaternion& rotation : Rotation) rotation = Quaternion::AxisAngle(Up, degrees) * rotation;
}

void Vehicle::PathData::CalculateLength(bool skipEdges) {
    const size_t skipped = skipEdges ? 1 : 0;
    Length = 0;
    // With `skipEdges` the first and last segments don't count: of five points, only the two
    // middle segments are added.
    for (size_t i = 1 + skipped; i + skipped < Path.size(); ++i) Length += Distance(Path[i - 1], Path[i]);
}

// Setting up ----------------------------------------------------------------------------------------------------------

void Vehicle::Describe(TypeBuilder<Vehicle>& type) {
    type.Name("Tolvar.SDK.World.Vehicle")
        .Base<Component>()
        .Field("PathIn", &Vehicle::pathIn)
        .Field("PathOut", &Vehicle::pathOut)
        .Field("PathSpeedUp", &Vehicle::pathSpeedUp)
        .Field("PathFirst", &Vehicle::pathFirst)
        .Field("SpeedNormal", &Vehicle::speedNormal)
        .Field("SpeedFast", &Vehicle::speedFast)
        .Field("kInertial", &Vehicle::kInertial)
        .Operation("Send", &Vehicle::Send)
        .Operation("Summon", &Vehicle::Summon)
        .Operation("SummonInstant", &Vehicle::SummonInstant)
        .Operation("SpeedUp", &Vehicle::SpeedUp)
        .Operation("PlayFirstAppearance", &Vehicle::PlayFirstAppearance)
        .Property("Available", &Vehicle::Available);
}

Ref<Vehicle> Vehicle::OfType(const Type& type) {
    // Matches the exact type, so asking for a base class does not find a vehicle of a derived one.
    const auto found = Vehicles().find(&type);
    return found != Vehicles().end() ? found->second : nullptr;
}

void Vehicle::OnCreate() {
    PathEasing = [this](float start, float end, float value) { return EaseFunc(start, end, value); };
    Reactors = GetObject().FindAllBelow<IVehicleMoveReactor>(Search::All);
    // Reactors are notified in the reverse of the order in which the search found them.
    std::ranges::reverse(Reactors);
    Colliders = GetObject().FindAllBelow<Shape>(Search::All);
    // The first vehicle of a type keeps the entry, and later ones do not replace it.
    Vehicles().try_emplace(&GetType(), this);

    PathInCache = Prepare(pathIn);
    // Without this path the other caches stay null too, and the orders that rely on them have no
    // effect.
    if (!PathInCache) return Log::Error("Path is null for {}", Name());
    PathOutCache = Prepare(pathOut);
    if (!PathOutCache) PathOutCache = MakeShared<PathData>(pathIn->ReverseNodes());
    PathSpeedUpCache = Prepare(pathSpeedUp);
    // Both caches then share one object, so a change to one path also changes the other.
    if (!PathSpeedUpCache) PathSpeedUpCache = PathInCache;
    GetObject().SetPosition(pathIn->Item(0));
}

void Vehicle::OnDestroy() {
    owner = nullptr;
    // Compares the vehicle and not the type, so destroying a second vehicle of the same type
    // leaves the registered one in the table.
    std::erase_if(Vehicles(), [&](const auto& entry) { return entry.second == this; });
}

void Vehicle::Init(EntityBase& entity, const EntityData&) { owner = &entity; }

// Orders --------------------------------------------------------------------------------------------------------------

void Vehicle::PlayFirstAppearance() { Set(Prepare(pathFirst)); }

void Vehicle::Send() {
    if (!available) return;
    isGoingOut = true;
    Set(PathOutCache);
}

void Vehicle::Summon() {
    if (available) return;
    isGoingOut = false;
    Set(isSpeedUp ? PathSpeedUpCache : PathInCache);
}

void Vehicle::SpeedUp() {
    if (!PathSpeedUpCache) return;
    // Set before `Summon`, which chooses the path by it. `Drive` later reads it for the speed, and
    // `EndPath` clears it.
    isSpeedUp = true;
    Summon();
}

void Vehicle::SummonInstant() {
    if (!PathInCache) return;
    // A drive in progress would otherwise move the vehicle away again.
    pathRoutine.Stop();
    // Must precede `EndPath`, which derives `available` from it. Reactors get `PathDone` here
    // without a `PathBegin`.
    isGoingOut = false;
    GetObject().SetPosition(PathInCache->GetAtPos(1));
    EndPath(*PathInCache);
}

void Vehicle::Set(const Shared<PathData>& path) {
    // A null path leaves a drive in progress untouched.
    if (path) Restart(pathRoutine, Drive(path));
}

// Driving -------------------------------------------------------------------------------------------------------------

Routine<> Vehicle::StartPathPrepareRoutine(Shared<PathData>) { co_await Frame(); }

// Holds the path by shared ownership, since it is used across many suspensions. During the initial
// half second the vehicle still counts as available and its colliders stay on.
Routine<> Vehicle::Drive(Shared<PathData> path) {
    co_await Seconds(0.5);
    available = isMoving = false;
    EnableColliders(false);
    OnPathBegin(*path);
    for (const Ref<IVehicleMoveReactor>& reactor : Reactors) {
        if (reactor) reactor->PathBegin(*path);
    }
    co_await StartPathPrepareRoutine(path);

    constexpr float ShortestPath = 1e-4f;
    // The share of the path covered per second: a length of 20 at speed 5 gives 0.25, so the drive
    // takes 4 seconds. The lower bound prevents a division by zero.
    const float rate = (isSpeedUp ? speedFast : speedNormal) / std::max(path->Length, ShortestPath);
    for (float progress = 0;; progress = std::min(progress + static_cast<float>(Time::Delta()) * rate, 1.0f)) {
        MoveAlong(*path, progress, rate);
        // Checked after moving, so the step for a progress of exactly 1 is still carried out.
        if (progress >= 1) break;
        co_await Frame();
    }
    // Cleared before the final callbacks, so that a new order given from one of them doesn't stop
    // the routine that is still running.
    pathRoutine = {};
    EndPath(*path);
    if (available) {
        OnReturn();
    } else {
        OnAway();
    }
}

void Vehicle::MoveAlong(const PathData& path, float progress, float rate) {
    // A reversed path keeps its points in order and is run from 1 to 0 instead.
    const float from = path.IsReversed ? 1 : 0, to = 1 - from;
    const float eased = PathEasing(from, to, progress);
    // A point slightly further on, for reactors that look ahead. With `kInertial` 2 and a rate of
    // 0.25 it lies 0.0165 of progress in front, but not beyond the end.
    const float ahead = PathEasing(from, to, std::min(progress + kInertial * 0.033f * rate, 1.0f));
    const Step step{GetObject().Position(), path.GetAtPos(eased), path.GetAtPos(ahead), path.RotationAt(eased)};
    // Covers nine tenths of the distance to the new point, which softens jumps: from 0 towards 10
    // it reaches 9. The rotation is not applied here, only passed on in the step.
    GetObject().SetPosition(Lerp(step.previous, step.current, 0.9f));
    OnMove(step);
    for (const Ref<IVehicleMoveReactor>& reactor : Reactors) {
        if (reactor) reactor->OnMove(GetObject().Parent(), step);
    }
}

void Vehicle::EndPath(const PathData& path) {
    // Reactors are told first, while `isMoving` and `isSpeedUp` still have their values from the
    // drive.
    for (const Ref<IVehicleMoveReactor>& reactor : Reactors) {
        if (reactor) reactor->PathDone(path);
    }
    isMoving = isSpeedUp = false;
    available = !isGoingOut;
    // A vehicle that has gone away keeps its colliders off until it returns.
    if (available) EnableColliders(true);
}

void Vehicle::EnableColliders(bool enable) {
    for (const Ref<Shape>& collider : Colliders) {
        if (collider) collider->SetEnabled(enable);
    }
}

float Vehicle::EaseFunc(float start, float end, float value) const {
    // Three quarters sine easing and one quarter linear. Halfway through, a departing vehicle has
    // covered about 0.34 of the path and an arriving one about 0.66, so it leaves slowly and
    // brakes on arrival.
    return Lerp(start, end, Lerp(Eased(isGoingOut ? Ease::easeInSine : Ease::easeOutSine, value), value, 0.25f));
}

Routine<> Vehicle::RotateTowardPathRoutine(Shared<PathData> path, bool instant) {
    const std::vector<Vec3>& points = path->Path;
    if (points.size() < 2) co_return;
    // A reversed path starts at its last point, so the direction goes from there to the one before
    // it.
    const Vec3 way = path->IsReversed ? points[points.size() - 2] - points.back() : points[1] - points[0];
    const float target = std::atan2(way.x, way.z) * RadiansToDegrees, start = GetObject().Rotation().ToEuler().y;
    // The remainder picks the shorter way round: from 350 to 10 degrees it turns by 20, not -340.
    // A turn of 89 degrees takes one second, one of 179 takes two, and small ones take at least a
    // quarter of a second.
    const float turn = std::remainder(target - start, 360.0f), rate = std::min(90 / (std::abs(turn) + 1), 4.0f);
    // With `instant` the share starts at 1, so the loop body is skipped.
    for (float share = instant ? 1 : 0; (share += static_cast<float>(Time::Delta()) * rate) < 1;) {
        GetObject().SetRotation(Quaternion::AxisAngle(Up, start + turn * Eased(Ease::easeInOutSine, share)));
        co_await Frame();
    }
    // Lands exactly on the target, as the loop ends before a share of 1 is applied. Any tilt the
    // vehicle had is dropped.
    GetObject().SetRotation(Quaternion::AxisAngle(Up, target));
}

}  // namespace Tolvar::SDK
