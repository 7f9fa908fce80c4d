#pragma once

#include "units/walking/Unit.h"

namespace Engine {
class NavAgent;
}

namespace Tolvar::SDK {

/// A unit that finds its way over the navigation mesh and keeps its distance from other town units.
class TownUnit : public Unit {
public:
    static void Describe(TypeBuilder<TownUnit>& type);

    /// If cleared, the unit walks in straight lines.
    bool MoveAroundWithNavigator = true;
    /// If set, the unit gives up a destination without a route. Otherwise it walks there through everything.
    bool BreakMoveOnNoDestination = false;

    /// Returns the enabled town units that others keep their distance from.
    static const std::vector<Ref<Unit>>& Units();

    /// Returns whether the unit walks through other units instead of stepping aside.
    bool LocalAvoidaneDisabled() const;
    void SetLocalAvoidaneDisabled(bool disabled);
    /// Returns whether the agent is still on its way.
    bool NavMeshAgentIsActive() const;

    void Stop() override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    void InitEarly() override;
    void MoveStart(Vec3 destination) override;
    bool MoveStep(Vec3 destination, float speed) override;
    void MoveStop() override;
    const std::vector<Ref<Unit>>& GetOthers() const override { return Units(); }

private:
    /// How the unit gets to its current destination.
    enum class Leg { Straight, Steered, Refused };

    /// Returns the agent, adding and setting it up on first use.
    NavAgent& Agent();

    bool includeInAvoidanceList = true;

    Ref<NavAgent> navAgent;
    bool originalObstacleAvoidance = true;
    float agentSpeed = 0;  // The value of `Speed` that was last handed to the agent.
    Leg leg = Leg::Straight;
};

}  // namespace Tolvar::SDK
