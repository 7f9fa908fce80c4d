/*
 * Lets graphs animate, move, turn and stop units. The nodes do their work in one coroutine and are
 * finished when it returns. The tasks begin in `OnExecute` and, unless they end there, are polled
 * in `OnUpdate` until they call `EndAction` with their result. A task that finds no unit on its
 * agent when it starts ends with false. Waiting for part of an animation works the same way in
 * both kinds, through `SecondsUntil`.
 */
#include "units/walking/UnitNodes.h"

#include <fmt/format.h>

#include "engine/time/Time.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {

namespace {

// Limits the wait for the animator to enter the state, not the time that the state may play.
constexpr float StateTimeout = 0.5f;  // seconds

/// Returns the seconds until `share` of the state has played, or nothing if it isn't the current state.
std::optional<float> SecondsUntil(const Ref<Unit>& unit, int32_t state, float share) {
    const Ref<StateAnimator> animator = unit ? unit->Appearance()->Animator() : nullptr;
    if (!animator || animator->Current().hash != state) return std::nullopt;
    // For a state of 2 seconds that has played 0.25, a `share` of 0.75 gives 1 second. The result
    // is negative if that share has already passed.
    return animator->Current().length * (share - animator->Current().share);
}

std::string PointText(Vec3 point) { return fmt::format("({}, {}, {})", point.x, point.y, point.z); }

}  // namespace

// Nodes ---------------------------------------------------------------------------------------------------------------

void TriggerStateNode::Describe(TypeBuilder<TriggerStateNode>& type) {
    type.Name("Tolvar.SDK.World.TriggerStateNode")
        .Base<GraphNode>()
        .Field("unit", &TriggerStateNode::unit)
        .Field("animationName", &TriggerStateNode::animationName)
        .Field("WaitNormalized", &TriggerStateNode::waitNormalized);
}

Routine<> TriggerStateNode::Run() {
    // The node's own parameter takes precedence, and the graph's agent stands in if it is empty.
    const Ref<SceneObject> object = unit.Get() ? unit.Get() : Agent();
    const Ref<Unit> actor = object ? object->FindBelow<Unit>() : nullptr;
    if (!actor) co_return;
    const int32_t state = NameHash(animationName.Get());
    actor->Appearance()->TriggerState(state, true);
    // The animator may take some frames to enter the state, so it is asked once per frame. If the
    // state never appears, the timeout lets the graph go on. Without a share to wait for, the loop
    // is skipped.
    for (double waited = 0; waitNormalized > 0 && waited < StateTimeout; waited += Time::Delta()) {
        if (const std::optional<float> seconds = SecondsUntil(actor, state, waitNormalized)) {
            co_await Seconds(*seconds);
            break;
        }
        co_await Frame();
    }
}

void UnitTurnNode::Describe(TypeBuilder<UnitTurnNode>& type) {
    type.Name("Tolvar.SDK.World.UnitTurnNode")
        .Base<GraphNode>()
        .Field("target", &UnitTurnNode::target)
        .Field("unit", &UnitTurnNode::unit);
}

Routine<> UnitTurnNode::Run() {
    // The appearance itself is kept, so that the loop below can notice if it disappears during the
    // turn.
    const Ref<UnitAppearance> appearance = unit.Get()->FindBelow<Unit>()->Appearance();
    appearance->TurnToward(target.Get()->Position());
    while (appearance && appearance->IsMoving()) co_await Frame();
}

// Tasks ---------------------------------------------------------------------------------------------------------------

void TriggerState::Describe(TypeBuilder<TriggerState>& type) {
    type.Name("Tolvar.SDK.World.TriggerState")
        .Base<GraphTask>()
        .Field("AnimationName", &TriggerState::animationName)
        .Field("WaitNormalized", &TriggerState::waitNormalized);
}

void TriggerState::OnExecute() {
    const Ref<Unit> unit = AgentAs<Unit>();
    if (!unit) return EndAction(false);
    animationHash = NameHash(animationName.Get());
    unit->Appearance()->TriggerState(animationHash, true);
    timeout = StateTimeout;
    // A timer that isn't positive tells `OnUpdate` that the state hasn't been seen yet.
    timer = -1;
    if (waitNormalized <= 0) EndAction(true);
}

void TriggerState::OnUpdate() {
    const auto passed = static_cast<float>(Time::Delta());
    // Once the remaining time is known, it is only counted down, and the animator isn't asked
    // again. A state that is interrupted therefore doesn't prolong the task.
    if (timer > 0) {
        if ((timer -= passed) <= 0) EndAction(true);
        return;
    }
    timer = SecondsUntil(AgentAs<Unit>(), animationHash, waitNormalized).value_or(-1);
    // Only updates that yield no positive time use up the timeout. Running out of it also ends the
    // task with true, so a missing animation doesn't count as a failure.
    if (timer <= 0 && (timeout -= passed) <= 0) EndAction(true);
}

void UnitMove::Describe(TypeBuilder<UnitMove>& type) {
    type.Name("Tolvar.SDK.World.UnitMove").Base<GraphTask>().Field("Position", &UnitMove::position);
}

std::string UnitMove::Info() const { return "Unit Move To: " + PointText(position.Get()); }

void UnitMove::OnExecute() {
    constexpr float MoveStopThresholdSqr = 0.04f;
    const Ref<Unit> unit = AgentAs<Unit>();
    if (!unit) return EndAction(false);
    // The threshold is the square of 0.2 units, the distance at which `Unit::MoveStep` reports
    // arrival. A unit 0.15 away (0.0225) is stopped instead of being sent off.
    const bool isThere = (position.Get() - unit->GetObject().Position()).SquaredLength() <= MoveStopThresholdSqr;
    if (isThere) unit->Stop();
    // Being there already gives the same result as a refused move. Otherwise the task stays open
    // for `OnUpdate`.
    if (isThere || !unit->Move(position.Get())) EndAction(false);
}

void UnitMove::OnUpdate() {
    const Ref<Unit> unit = AgentAs<Unit>();
    // Asks for the routine because `IsMoving` is also false while a unit rests during a move. A
    // move that is cut short by `Stop` ends the task with true as well, and one that replaces it
    // keeps the task waiting.
    if (!unit || !unit->IsMoveRoutineActive()) EndAction(unit != nullptr);
}

void UnitMoveAround::Describe(TypeBuilder<UnitMoveAround>& type) {
    type.Name("Tolvar.SDK.World.UnitMoveAround")
        .Base<GraphTask>()
        .Field("Centre", &UnitMoveAround::centre)
        .Field("Size", &UnitMoveAround::size);
}

std::string UnitMoveAround::Info() const {
    return fmt::format("Move Around {} [{}x{}]", PointText(centre.Get()), size.Get().x, size.Get().y);
}

void UnitMoveAround::OnExecute() {
    const Ref<Unit> unit = AgentAs<Unit>();
    // Wandering has no end of its own, so the task ends at once and reports only whether it began.
    EndAction(unit && unit->MoveAround(centre.Get(), size.Get()));
}

void UnitStop::Describe(TypeBuilder<UnitStop>& type) { type.Name("Tolvar.SDK.World.UnitStop").Base<GraphTask>(); }

void UnitStop::OnExecute() {
    const Ref<Unit> unit = AgentAs<Unit>();
    if (!unit) return EndAction(false);
    if (unit->IsMoveRoutineActive()) {
        unit->Stop();
    } else {
        // `Unit::Stop` does nothing without a running move, so the appearance is told directly.
        unit->Appearance()->OnStop();
    }
    EndAction(true);
}

void UnitTurn::Describe(TypeBuilder<UnitTurn>& type) {
    type.Name("Tolvar.SDK.World.UnitTurn")
        .Base<GraphTask>()
        .Field("Manually", &UnitTurn::manually)
        .Field("TurnDirection", &UnitTurn::turnDirection)
        .Field("Target", &UnitTurn::target);
}

std::string UnitTurn::Info() const {
    if (manually) return turnDirection.Get() == Direction::Right ? "Unit TurnTo Right" : "Unit TurnTo Left";
    // Without a target object, the text shows the source of the parameter instead.
    return "Unit TurnTo " + (target.Get() ? target.Get()->Name() : target.Source());
}

void UnitTurn::OnExecute() {
    const Ref<Unit> unit = AgentAs<Unit>();
    // A target is needed only if the direction isn't set by hand.
    if (!unit || (!manually && !target.Get())) return EndAction(false);
    if (manually) {
        // Neither branch ends the task. `OnUpdate` does so as soon as the appearance no longer
        // moves.
        unit->Appearance()->SetReverted(turnDirection.Get() == Direction::Right);
    } else {
        unit->Appearance()->TurnToward(target.Get()->Position());
    }
}

void UnitTurn::OnUpdate() {
    const Ref<Unit> unit = AgentAs<Unit>();
    if (!unit || !unit->Appearance()->IsMoving()) EndAction(unit != nullptr);
}

}  // namespace Tolvar::SDK
