/*
 * Steers a unit over the navigation mesh by overriding the step methods that the routines of
 * `Unit` call. `MoveStart` asks the agent for a route and records the outcome in `leg`, `MoveStep`
 * acts on it each frame, and `MoveStop` resets it. Enabled units also enter a shared list, which
 * `GetOthers` hands to the base class for keeping apart.
 */
#include "units/walking/TownUnit.h"

#include "engine/navigation/NavAgent.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

namespace {

constinit std::vector<Ref<Unit>> townUnits;

}  // namespace

void TownUnit::Describe(TypeBuilder<TownUnit>& type) {
    type.Name("Tolvar.SDK.World.TownUnit")
        .Base<Unit>()
        .Field("MoveAroundWithNavigator", &TownUnit::MoveAroundWithNavigator)
        .Field("BreakMoveOnNoDestination", &TownUnit::BreakMoveOnNoDestination)
        .Field("IncludeInAvoidanceList", &TownUnit::includeInAvoidanceList);
}

const std::vector<Ref<Unit>>& TownUnit::Units() { return townUnits; }

void TownUnit::OnEnable() {
    // A unit left out of the list still sees the others through `GetOthers`, but they don't see
    // it.
    if (includeInAvoidanceList) townUnits.emplace_back(this);
}

void TownUnit::OnDisable() {
    // The base stops the move first, so its stop events are raised while the unit is still listed.
    Unit::OnDisable();
    std::erase(townUnits, Ref<Unit>(this));
}

// The agent -----------------------------------------------------------------------------------------------------------

void TownUnit::InitEarly() {
    // A disabled unit may be a figure in a window, which must not jump onto the map.
    if (!MoveAroundWithNavigator || !IsEnabled()) return;
    if (const std::optional<Vec3> place = Agent().FindMesh(GetObject().Position())) GetObject().SetPosition(*place);
}

NavAgent& TownUnit::Agent() {
    if (!navAgent) {
        navAgent = &GetObject().FindOrAdd<NavAgent>();
        // Must be read before `SetLocalAvoidaneDisabled` writes the flag, since enabling avoidance
        // again restores this value instead of forcing it on.
        originalObstacleAvoidance = navAgent->AvoidsOthers;
        navAgent->Speed = agentSpeed = Speed;
        navAgent->Radius = Size / 2;
    }
    return *navAgent;
}

bool TownUnit::LocalAvoidaneDisabled() const { return navAgent && !navAgent->AvoidsOthers; }

void TownUnit::SetLocalAvoidaneDisabled(bool disabled) {
    NavAgent& agent = Agent();
    agent.AvoidsOthers = !disabled && originalObstacleAvoidance;
}

bool TownUnit::NavMeshAgentIsActive() const { return navAgent && navAgent->HasPath(); }

// Steps ---------------------------------------------------------------------------------------------------------------

void TownUnit::MoveStart(Vec3 destination) {
    // Decided before the base raises `OnStart`. A refused leg still starts, so listeners get a
    // start and then a stop.
    leg = Leg::Straight;
    if (MoveAroundWithNavigator && Agent().SetDestination(destination)) {
        leg = Leg::Steered;
    } else if (MoveAroundWithNavigator && BreakMoveOnNoDestination) {
        leg = Leg::Refused;
    }
    Unit::MoveStart(destination);
}

bool TownUnit::MoveStep(Vec3 destination, float speed) {
    constexpr float NearSquared = 0.02f;
    if (leg == Leg::Straight) return Unit::MoveStep(destination, speed);
    // Reporting arrival lets the base's routine go on to its next destination or end.
    if (leg == Leg::Refused || !IsMoving()) return true;

    // `agentSpeed` takes the new value and yields the old one, so the agent is only written to
    // when `Speed` has changed. The `speed` argument matters on straight legs only.
    if (std::exchange(agentSpeed, Speed) != Speed) navAgent->Speed = Speed;
    navAgent->Step(static_cast<float>(Time::Delta()));
    const Vec3 velocity = navAgent->Velocity();
    Appearance()->OnMove(navAgent->NextPosition(), velocity.Length() / Speed);
    GetObject().SetPosition(navAgent->NextPosition());
    SetMoveVector(velocity.Normalized());
    // The leg ends when the agent has no path left or is within about 0.14 units, the root of
    // 0.02.
    return !NavMeshAgentIsActive() || (destination - navAgent->NextPosition()).SquaredLength() < NearSquared;
}

void TownUnit::MoveStop() {
    if (navAgent) navAgent->Stop();
    // A curve calls `MoveStep` without `MoveStart`, so a leftover steered leg would send it to the
    // agent.
    leg = Leg::Straight;
    Unit::MoveStop();
}

void TownUnit::Stop() {
    // The base returns early if no move is running, so the agent is halted here in any case.
    if (navAgent) navAgent->Stop();
    Unit::Stop();
}

}  // namespace Tolvar::SDK
