/*
 * Walks a unit to a spot beside a target and then turns it to face the target. `Run` resolves the
 * graph's parameters and hands them to `Invoke`, which other callers use directly. `Invoke` gets
 * the spot from `Destination`, starts a walk unless the unit is close enough, and polls once per
 * frame until the walk and then the turn are over. A solid collider on the target is a trigger for
 * that whole time.
 */
#include "units/walking/Approach.h"

#include "engine/log/Log.h"
#include "engine/physics/Shape.h"
#include "units/appearance/UnitAppearance.h"
#include "units/walking/Unit.h"

namespace Tolvar::SDK {

namespace {

/// Makes a solid collider a trigger for the lifetime of this object.
class TriggerScope {
public:
    // Remembers the collider only if it was solid, so that one which was a trigger before remains
    // a trigger afterwards.
    explicit TriggerScope(const Ref<Shape>& collider) : shape(collider && !collider->IsTrigger() ? collider : nullptr) {
        if (shape) shape->SetTrigger(true);
    }
    TriggerScope(const TriggerScope&) = delete;
    ~TriggerScope() {
        if (shape) shape->SetTrigger(false);
    }

private:
    Ref<Shape> shape;
};

/// Turns the direction of the offset towards `wanted`, as far as its range allows.
Vec3 SoftDirection(const IGotOffset& source, Vec3 wanted) {
    const Vec3 offset = source.Offset().Normalized();
    // The signed angle about the vertical axis. With a range of 30, an agent 80 degrees away from
    // the offset turns it by 30, and one 20 degrees away by the full 20.
    const float angle = std::atan2(Cross(offset, wanted).y, Dot(offset, wanted)) * RadiansToDegrees;
    return Quaternion::AxisAngle(Up, Clamp(angle, -source.OffsetRange(), source.OffsetRange())) * offset;
}

}  // namespace

void Approach::Describe(TypeBuilder<Approach>& type) {
    type.Name("Tolvar.SDK.World.Approach")
        .Base<GraphNode>()
        .Field("target", &Approach::target)
        .Field("agent", &Approach::agent)
        .Field("Distance", &Approach::distance)
        .Field("ApproachType", &Approach::approachType)
        .Field("ApproachDirection", &Approach::approachDirection)
        .Field("UseSoftApproach", &Approach::UseSoftApproach);
}

Routine<> Approach::Run() {
    const Ref<SceneObject> walker = agent.Get();
    return Invoke(target.Get(), walker ? walker->FindBelow<Unit>() : nullptr);
}

Vec3 Approach::Destination(const SceneObject& goal, Vec3 from) const {
    const Ref<IGotOffset> source = goal.FindBelow<IGotOffset>();
    const Vec3 toAgent = (from - goal.Position()).Normalized();
    Vec3 direction = approachType == Types::BasedOnAgent ? toAgent : goal.ForwardAxis();
    // `Fixed` ignores the direction of an offset. Without an offset, `BasedOnTarget` and `Auto`
    // both mean the target's forward side; with one, `BasedOnAgent` and `Auto` both stay within
    // its range.
    if (approachType == Types::Fixed) {
        direction = approachDirection;
    } else if (source) {
        direction =
            approachType == Types::BasedOnTarget ? source->Offset().Normalized() : SoftDirection(*source, toAgent);
    }
    direction.y = 0;
    return goal.Position() + direction * (source ? std::max(distance, source->Offset().Length()) : distance);
}

Routine<> Approach::Invoke(Ref<SceneObject> goal, Ref<Unit> walker) {
    if (!goal) Log::Error("Target not found");
    if (!walker) Log::Error("Unit not found");
    if (!goal || !walker) co_return;

    const TriggerScope passable(goal->Find<Shape>());
    const Vec3 center = goal->Position(), from = walker->GetObject().Position();
    const Vec3 destination = Destination(*goal, from), way = destination - from;
    const Ref<IGotOffset> source = goal->FindBelow<IGotOffset>();
    const float gap = source ? std::max(distance, source->Offset().Length()) : distance;
    // Compares squares on the ground plane, so the unit walks only if it is more than about 0.71
    // of `gap` from the spot. With a gap of 1, it walks from 0.8 away (0.64 > 0.5) but only turns
    // from 0.7 away (0.49).
    if (way.x * way.x + way.z * way.z > gap * gap / 2) {
        if (const Ref<IUnitApproachHandle> handle = walker->Find<IUnitApproachHandle>()) {
            handle->ApproachTo(destination);
        } else {
            walker->Move(destination);
        }
        while (walker && (walker->IsMoving() || walker->Appearance()->IsMoving())) co_await Frame();
    }
    // `center` was read before the walk, so the unit faces the place where the target stood at the
    // start.
    if (walker) walker->Appearance()->TurnToward(center);
    while (walker && walker->Appearance()->IsMoving()) co_await Frame();
}

}  // namespace Tolvar::SDK
