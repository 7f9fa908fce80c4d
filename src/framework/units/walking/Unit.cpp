/*
 * Runs the walks of a unit as coroutines, with at most one held in `move`. Single places, lists
 * and random areas become a source of destinations that `Follow` works through, while curves go to
 * `FollowCurve` and paths to `Wander`. These routines call the virtual `MoveStart`, `MoveStep` and
 * `MoveStop`, which is where a subclass changes the way of walking. `move` covers the whole move
 * including rests, and `isMoving` only the walking parts.
 */
#include "units/walking/Unit.h"

#include <limits>

#include "core/extensions/FlagScope.h"
#include "core/runtime/Effects.h"
#include "engine/animation/Spline.h"
#include "engine/chance/Random.h"
#include "engine/math/Rounding.h"
#include "engine/time/Time.h"
#include "entities/views/EntityView.h"
#include "presentation/behaviours/BezierPath.h"
#include "units/appearance/UnitAppearance2D.h"
#include "units/walking/UnitPathPosition.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

void Unit::Describe(TypeBuilder<Unit>& type) {
    type.Name("Tolvar.SDK.World.Unit")
        .Base<Component>()
        .Field("appearance", &Unit::appearance)
        .Field("Speed", &Unit::Speed)
        .Field("Size", &Unit::Size)
        .Field("WaitMin", &Unit::WaitMin)
        .Field("WaitMax", &Unit::WaitMax)
        .Operation("Stop", &Unit::Stop)
        .Operation("Pause", &Unit::Pause)
        .Property("IsMoving", &Unit::IsMoving);
}

void Unit::OnCreate() {
    InitEarly();
    Init();
}

void Unit::Init() {
    // An assigned appearance wins over a found one, and a found one over a new one. The walking
    // code uses `appearance` without a check, so one must exist before the first move; repeated
    // calls keep it.
    if (!appearance) appearance = Find<UnitAppearance>();
    if (!appearance) appearance = &GetObject().Add<UnitAppearance2D>();
}

void Unit::OnDisable() {
    Stop();
    // `Stop` returns early if no move is running, so the claimed point and the flag are cleared
    // here as well.
    SetUsedPoint(nullptr);
    isMoving = false;
}

Ref<EntityView> Unit::View() const { return GetObject().FindAbove<EntityView>(Search::All); }

// Moves ---------------------------------------------------------------------------------------------------------------

bool Unit::Begin(Routine<> newMove) {
    Restart(move, std::move(newMove));
    return move.IsRunning();
}

bool Unit::Move(DestinationSource next) {
    // This stops only the routine, unlike the unit's own `Stop`, which raises the events. It comes
    // before the test of `next`, so an empty source cancels the current move too.
    move.Stop();
    return next && Begin(Follow(std::move(next)));
}

bool Unit::Move(Vec3 place) { return Move(std::vector{place}); }

bool Unit::Move(std::vector<Vec3> places) {
    // Returns before the current move is touched, so an empty list leaves it running.
    if (places.empty()) return false;
    // The lambda owns the places and its position among them. Two places give two destinations,
    // and the third call ends the move.
    return Move(DestinationSource(this, [places = std::move(places), next = size_t{0}]() mutable {
        return next < places.size() ? std::optional(places[next++]) : std::nullopt;
    }));
}

bool Unit::Move(const BezierPath& path) {
    // Unlike the other moves, a curve ends the current move with its events, even if the path
    // turns out to be empty.
    Stop();
    std::vector<Vec3> nodes;
    for (int i = 0; i < path.Count(); ++i) nodes.push_back(path.Item(i));
    return !nodes.empty() && Begin(FollowCurve(std::move(nodes)));
}

bool Unit::MoveAround(Vec3 center, Vec2 size, Space space) {
    return Move(DestinationSource(this, [this, center, size, space] {
        const float x = Random::Shared().Unit(), z = Random::Shared().Unit();
        // Shifts the random share so that `center` is in the middle: with `size.x` 4 and `x` 0.75,
        // the point is 1 unit further along the x axis. `size.y` is the depth along z.
        const Vec3 point = center + Vec3{size.x * (x - 0.5f), 0, size.y * (z - 0.5f)};
        const SceneObject* parent = space == Space::Parent ? GetObject().Parent() : nullptr;
        return std::optional(parent != nullptr ? parent->ToLocal().Point(point) : point);
    }));
}

bool Unit::MoveAround(std::optional<int> areaIndex) {
    return Move(DestinationSource(this, [areaIndex] { return OpenLand::GetVisiblePoint(areaIndex); }));
}

bool Unit::MoveAround(const Shared<UnitPath>& path, const Ref<UnitPathPosition>& first) {
    if (path && !path->Nodes().empty()) {
        Stop();
        return Begin(Wander(path, first));
    }
    return first ? MoveAround(first->Center(), first->Size) : MoveAround(GetObject().Position(), {1, 1});
}

void Unit::Stop() {
    // A listener may start a new move, which must not be stopped here.
    const RoutineRef<> ended = std::exchange(move, {});
    // `move` is already empty here, so a listener that calls `Stop` again returns at this line and
    // `OnMoveStop` is raised once.
    if (!ended.IsRunning()) return;
    MoveStop();
    ended.Stop();
    OnMoveStop.Raise(*this);
}

// Each call replaces the previous end time, so a short pause can cut a longer one short. Negative
// durations count as zero.
void Unit::Pause(double seconds) { pausedUntil = Time::Now() + std::max(seconds, 0.0); }

bool Unit::IsPaused() const { return Time::Now() <= pausedUntil; }

Routine<> Unit::Follow(DestinationSource next) {
    isMoving = true;
    co_await Frame();
    for (std::optional<Vec3> destination = next(); destination;) {
        MoveStart(*destination);
        do {
            co_await Frame();
        } while (IsPaused() || !MoveStep(*destination, Speed));
        // The next destination is fetched before the stop, so that the last one goes straight to
        // `Stop`, without a rest. For two places, `OnStop` is raised after each, and `OnMoveStop`
        // once at the end.
        destination = next();
        if (!destination) break;
        MoveStop();
        co_await Frame();
        co_await Seconds(GetRandomWaitTime(Random::Shared().Between(WaitMin, WaitMax)));
        while (IsPaused()) co_await Frame();
    }
    Stop();
}

// Moves faster in the air than on the ground, and raises dust on take-off and landing.
Routine<> Unit::FollowCurve(std::vector<Vec3> nodes) {
    const auto isOnGround = [](Vec3 place) { return place.y < 0.1f; };
    isMoving = true;
    co_await Frame();
    GetObject().SetPosition(nodes[0]);
    bool wasOnGround = isOnGround(nodes[0]);
    float length = 0;
    for (size_t i = 2; i < nodes.size(); ++i) length += Distance(nodes[i - 2], nodes[i - 1]);
    // The spline takes the nodes over, so everything that reads them has to come before this line.
    const Spline curve(std::move(nodes));
    co_await Frame();
    for (float share = 0; share < 1;) {
        const Vec3 before = GetObject().Position(), place = curve.Place(share);
        // Covers 80% of the gap to the curve in each frame, which smooths the motion.
        GetObject().SetPosition(Lerp(before, place, 0.8f));
        const Vec3 now = GetObject().Position();
        if (isOnGround(place) != wasOnGround) {
            wasOnGround = !wasOnGround;
            Effects::Play({now.x, 0, now.z}, "DustSmall");
        }
        const auto seconds = static_cast<float>(Time::SmoothDelta());
        // Passes on the speed just achieved, so that the appearance can match it, or `Speed` if no
        // time has passed. The result is ignored because `share` alone decides when the curve
        // ends.
        MoveStep(place, seconds > 0 ? Distance(before, now) / seconds : Speed);
        // With `Speed` 1, `length` 10 and a frame of 0.02 seconds, `share` grows by 0.002 on the
        // ground and by 0.004 in the air.
        share += static_cast<float>(Time::Delta()) * Speed / length * (wasOnGround ? 1 : 2);
        co_await Frame();
    }
    Stop();
}

// Steps ---------------------------------------------------------------------------------------------------------------

void Unit::MoveStart(Vec3 destination) {
    moveVector = (destination - GetObject().Position()).Normalized();
    isMoving = true;
    appearance->OnMove(destination, 1);
    OnStart.Raise(*this, destination);
}

bool Unit::MoveStep(Vec3 destination, float speed) {
    constexpr float Near = 0.2f;
    // A unit that has been stopped counts as arrived, which ends the loop that drives it.
    if (!isMoving) return true;
    appearance->OnMove(destination, speed / Speed);
    const Vec3 way = destination - GetObject().Position();
    const float distance = way.Length(), step = speed * static_cast<float>(Time::Delta());
    // Also covers a distance of zero, which must not reach the division below.
    const bool arrives = distance <= step;
    moveVector = arrives ? Vec3() : way / distance;
    GetObject().SetPosition(arrives ? destination : GetObject().Position() + moveVector * step);
    // Arrival is reported up to 0.2 units early. With a step of 0.05, a unit 0.22 away moves to
    // 0.17 and is done, while one 0.03 away is put exactly on the destination.
    return distance - step <= Near;
}

void Unit::MoveStop() {
    isMoving = false;
    moveVector = {};
    SetUsedPoint(nullptr);
    if (appearance) appearance->OnStop();
    // A listener of `OnStop` may stop the unit again. The state is then reset once more, but the
    // event isn't raised inside itself.
    if (isTellingStop) return;
    const FlagScope telling(isTellingStop);
    OnStop.Raise(*this);
}

float Unit::GetRandomWaitTime(float seconds) const {
    const float loop = appearance->CurrentAnimationTime();
    if (loop <= 0) return seconds;
    const float left = appearance->CurrentAnimationTimeLeft();
    // Finishes the current loop and adds whole ones. With a loop of 2 seconds, 0.5 left and 4
    // wanted, 3.5 / 2 = 1.75 rounds to 2 loops, so the rest lasts 4.5 seconds.
    return left + loop * RoundEven(std::max(seconds - left, 0.0f) / loop);
}

// Wandering along a path ----------------------------------------------------------------------------------------------

Routine<> Unit::Wander(Shared<UnitPath> path, Ref<UnitPathPosition> current) {
    co_await Frame();
    Ref<UnitPathPosition> previous;
    Vec3 destination = GetObject().Position();
    const Ref<UnitPathPosition> here = path->GetOverlapping(destination);
    if (!current) current = here ? here : path->GetNearest(destination);
    // If the unit already stands in the chosen position, the destination stays its own place, and
    // `WalkAmongOthers` returns at once because its time limit is zero.
    if (current != here) destination = current->GetRandomPoint();
    SetUsedPoint(current);
    for (;;) {
        const bool isThere = co_await WalkAmongOthers(destination);
        MoveStop();
        co_await Frame();  // The routine ends here if a listener started another move.
        // Played for the position that was aimed at, so it must come before a blocked unit changes
        // `current`.
        const float longer = PlayStateOf(*current);
        if (!isThere) {
            previous = current;
            current = path->GetNearest(GetObject().Position());
        }
        Ref<UnitPathPosition> next = path->GetNext(current, previous);
        if (!next) next = previous ? previous : current;  // Turn back at a dead end.
        // `MoveStop` has released the old point. Claiming the next one before the rest lets
        // `Users` count this unit while it waits.
        SetUsedPoint(next);
        co_await Frame();
        co_await Seconds(current->Wait.GetRandom());
        co_await Seconds(appearance->CurrentAnimationTimeLeft() + longer);
        while (IsPaused()) co_await Frame();
        // Shifts the trail by one: after walking from A to B with C next, `previous` is B and
        // `current` is C.
        previous = std::exchange(current, next);
        destination = FindFreePoint(*current);
    }
}

// Returns false if other units blocked the way for too long. After three times the expected duration, the current
// position counts as the destination.
Routine<bool> Unit::WalkAmongOthers(Vec3 destination) {
    constexpr float Free = std::numeric_limits<float>::max();
    float seconds = 0, blockedFor = 0, lastBlock = Free;
    // A distance of 6 at `Speed` 2 gives 9 seconds. Paused frames don't count, since they skip the
    // addition below.
    const float longest = Distance(destination, GetObject().Position()) * 3 / Speed;
    MoveStart(destination);
    while (seconds < longest) {
        co_await Frame();
        if (IsPaused()) continue;
        if (MoveStep(destination, Speed)) break;
        const auto passed = static_cast<float>(Time::Delta());
        const std::optional<float> block = DoLocalAvoidance(GetOthers());
        // An obstruction counts if it is negative or no greater than in the last step. `lastBlock`
        // starts at the maximum, so the first one always counts.
        const bool isBlocked = block && (*block < 0 || *block <= lastBlock);
        // Blocked time counts half and clear time counts in full, so the unit gives up after 2
        // seconds of unbroken blocking, and 1 blocked second is forgotten after 0.5 clear ones.
        blockedFor = isBlocked ? blockedFor + passed * 0.5f : std::max(blockedFor - passed, 0.0f);
        lastBlock = block.value_or(Free);
        if (blockedFor >= 1) co_return false;
        seconds += passed;
    }
    co_return true;
}

// Returns the extra seconds to wait after the animation.
float Unit::PlayStateOf(const UnitPathPosition& place) {
    // `StateChance` works as a percentage: 0 never plays a state, 100 always does, and 50 does so
    // for random values below about 0.505.
    if (place.States.empty() || Random::Shared().Unit() * 99 >= place.StateChance) return 0;
    const UnitPath::AnimationState& state = Random::Shared().Pick(place.States);
    if (state.flipState != UnitPath::FlipState::Unchanged) {
        appearance->SetReverted(state.flipState == UnitPath::FlipState::Right);
    }
    if (state.name.IsDefined()) appearance->TriggerState(state.name.Hash());
    return state.durationOffset;
}

Vec3 Unit::FindFreePoint(const UnitPathPosition& place) const {
    Vec3 point = place.GetRandomPoint();
    // Tries at most six points and then takes the last one even if it is occupied, so that the
    // unit keeps wandering.
    for (int i = 1; i < 6 && !IsPositionFree(point); ++i) point = place.GetRandomPoint();
    return point;
}

void Unit::SetUsedPoint(const Ref<UnitPathPosition>& point) {
    // Setting the same point again must not change its count. `Users` stays balanced only if
    // `usedPoint` is changed nowhere else.
    if (point == usedPoint) return;
    if (usedPoint) --usedPoint->Users;
    usedPoint = point;
    if (usedPoint) ++usedPoint->Users;
}

bool Unit::IsPositionFree(Vec3 point) const {
    for (const Ref<Unit>& other : GetOthers()) {
        if (!other || other == this) continue;
        // Too close means nearer than about 0.45 of `Size`, which is 0.22 units for a size of 0.5.
        if ((other->GetObject().Position() - point).SquaredLength() < 0.2f * Size * Size) return false;
    }
    return true;
}

const std::vector<Ref<Unit>>& Unit::GetOthers() const {
    static const std::vector<Ref<Unit>> nobody;
    return nobody;
}

// Reports a clear way, so without an override `WalkAmongOthers` never gives up because of others.
std::optional<float> Unit::DoLocalAvoidance(const std::vector<Ref<Unit>>&) { return std::nullopt; }

}  // namespace Tolvar::SDK
