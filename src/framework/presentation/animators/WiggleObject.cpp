/*
 * Rocks a pivot object by running a tweener between 0 and 1 and looking its value up in two
 * curves. The swing has no loop of its own: whenever a sweep finishes, TurnRound starts the
 * opposite one.
 */
#include "presentation/animators/WiggleObject.h"

#include "presentation/tweeners/FloatLinearTweener.h"

namespace Tolvar::SDK {

void WiggleObject::Describe(TypeBuilder<WiggleObject>& type) {
    type.Base<Component>()
        .Field("wigglePositionCurve", &WiggleObject::wigglePositionCurve)
        .Field("wiggleRotationCurve", &WiggleObject::wiggleRotationCurve)
        .Field("wigglePivot", &WiggleObject::wigglePivot)
        .Field("wigglePower", &WiggleObject::wigglePower)
        .Field("originalWigglePosition", &WiggleObject::originalWigglePosition)
        .Field("autoPlay", &WiggleObject::autoPlay)
        .Operation("ToggleWiggle", &WiggleObject::ToggleWiggle);
}

void WiggleObject::OnStart() {
    // An existing tweener means that ToggleWiggle was called before the start, and that choice is
    // kept.
    if (autoPlay && !wiggleTweener) ToggleWiggle(true);
}

void WiggleObject::ToggleWiggle(bool isOn) {
    if (!wiggleTweener) {
        wiggleTweener = &GetObject().FindOrAdd<FloatLinearTweener>();
        wiggleTweener->Set(0, 0, 1, 0.5f, 0.5f, Bind<&WiggleObject::Wiggle>(this));
    }
    // Removing first keeps a single handler when rocking is switched on twice. When switching off,
    // it ends the back and forth, and the tweener heads for 0.5.
    wiggleTweener->onFinished.Remove<&WiggleObject::TurnRound>(this);
    if (isOn) wiggleTweener->onFinished.Add<&WiggleObject::TurnRound>(this);
    wiggleTweener->to = isOn ? 1 : 0.5f;
    wiggleTweener->PlayForward();
}

void WiggleObject::TurnRound(bool wasForward) {
    wasForward ? wiggleTweener->PlayReverse() : wiggleTweener->PlayForward();
}

void WiggleObject::Wiggle(float value) {
    if (!wigglePivot) return;
    // The offset is added to the stored rest position and not to the current one, so it can't
    // build up. At a power of 0.15 a curve value of 2 lifts the pivot by 0.3.
    wigglePivot->SetLocalPosition(originalWigglePosition + Vec3{0, wigglePositionCurve.At(value) * wigglePower, 0});
    wigglePivot->SetLocalRotation(Quaternion::Euler({0, 0, wiggleRotationCurve.At(value) * wigglePower}));
}

}  // namespace Tolvar::SDK
