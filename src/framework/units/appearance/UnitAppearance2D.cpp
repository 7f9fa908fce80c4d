/*
 * Turns flat figures by what the player sees: a direction on the ground is projected to the
 * screen, and its horizontal part decides whether the node is mirrored. The plain figure smooths
 * that value over successive moves, while the car takes it as it comes and also picks separate
 * animations for up and down. The car replaces the walking logic of the base class, so its moves
 * and stops do not touch `isMoving`.
 */
#include "units/appearance/UnitAppearance2D.h"

#include "engine/drawing/Camera.h"

namespace Tolvar::SDK {

namespace {

/// Projects a direction on the ground to the screen, with x to the right and y up.
Vec2 OnScreen(Vec3 way) {
    const Ref<Camera> camera = Camera::Main();
    // Without a main camera, the world's x and z axes stand in for the screen's.
    if (!camera) return {way.x, way.z};
    return {Dot(way, camera->GetObject().RightAxis()), Dot(way, camera->GetObject().UpAxis())};
}

}  // namespace

void UnitAppearance2D::Describe(TypeBuilder<UnitAppearance2D>& type) {
    type.Name("Tolvar.SDK.World.UnitAppearance2D").Base<UnitAppearance>();
}

// Reads the sign of the scale itself, so with `IsFlipped` the result is the opposite of what was
// passed to `SetReverted`.
bool UnitAppearance2D::Reverted() const { return ScalingNode().LocalScale().x < 0; }

void UnitAppearance2D::SetReverted(bool reverted) {
    SceneObject& node = ScalingNode();
    const Vec3 scale = node.LocalScale();
    // Taking the absolute value first makes repeated calls harmless. Reverting a scale of 2 gives
    // -2, or leaves it at 2 if `IsFlipped` is set.
    const float x = reverted == IsFlipped ? std::abs(scale.x) : -std::abs(scale.x);
    if (x != scale.x) node.SetLocalScale({x, scale.y, scale.z});
}

void UnitAppearance2D::TurnToward(Vec3 position) {
    const float side = OnScreen((position - GetObject().Position()).Normalized()).x;
    const bool wasAtRest = smoothedSide == 0;
    // From rest, a side of 1 gives 0.2 and turns the figure at once. If the side then changes to
    // -1, the value goes to -0.04, which is too small to turn, and then to about -0.23, which
    // turns it.
    smoothedSide = Lerp(smoothedSide, side, 0.2f);
    // The threshold stops a unit that walks almost vertically from flipping back and forth.
    if (wasAtRest || std::abs(smoothedSide) >= 0.1f) SetReverted(smoothedSide > 0);
}

void UnitAppearance2D::OnMove(Vec3 position, float speed) {
    UnitAppearance::OnMove(position, speed);
    TurnToward(position);
}

void UnitAppearance2D::OnStop() {
    UnitAppearance::OnStop();
    // Lets the first step of the next walk set the facing without the threshold.
    smoothedSide = 0;
}

// UnitAppearance2DCar -------------------------------------------------------------------------------------------------

void UnitAppearance2DCar::Describe(TypeBuilder<UnitAppearance2DCar>& type) {
    type.Name("Tolvar.SDK.World.UnitAppearance2DCar")
        .Base<UnitAppearance2D>()
        .Field("AnimFwdMove", &UnitAppearance2DCar::downMove)
        .Field("AnimBackMove", &UnitAppearance2DCar::upMove)
        .Field("AnimFwdIdle", &UnitAppearance2DCar::downIdle)
        .Field("AnimBackIdle", &UnitAppearance2DCar::upIdle);
}

void UnitAppearance2DCar::TurnToward(Vec3 position) {
    const Vec2 way = OnScreen(position - GetObject().Position());
    // A target at the car's own place gives no direction, so the last facing stays.
    if (std::abs(way.x) < 0.001f && std::abs(way.y) < 0.001f) return;
    isDown = way.y < 0;
    // Driving down to the right and up to the left are the mirrored cases: {1, -1} and {-1, 1}
    // both pass true.
    SetReverted(isDown == (way.x > 0));
}

void UnitAppearance2DCar::TriggerState(HashedName state, bool forced) {
    // `OnMove` may have slowed the animator, and other states should play at normal speed.
    if (Animator()) Animator()->SetSpeed(1);
    UnitAppearance2D::TriggerState(state, forced);
}

// The animation speed follows the car's speed.
void UnitAppearance2DCar::OnMove(Vec3 position, float speed) {
    if (!IsAnimatorReady()) return;
    const float usual = speed > 0 ? speed : 3;
    // With a usual speed of 3, a distance of 0.025 gives 0.5, and anything from 0.05 up gives the
    // full 1. The fallback of 3 avoids dividing by zero.
    Animator()->SetSpeed(std::min(Distance(position, GetObject().Position()) * 60 / usual, 1.0f));
    // Must come before `Play`, because it updates `isDown`.
    TurnToward(position);
    Animator()->Play((isDown ? downMove : upMove).Hash(), 0);
}

void UnitAppearance2DCar::OnStop() {
    if (!IsAnimatorReady()) return;
    Animator()->SetSpeed(1);
    Animator()->Play((isDown ? downIdle : upIdle).Hash(), 0);
}

}  // namespace Tolvar::SDK
