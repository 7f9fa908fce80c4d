/*
 * Moves a number towards a target at constant speed and passes each step to the listeners. Steps
 * and jumps to either end go through SetValue, which stores the value before raising the event.
 */
#include "presentation/tweeners/FloatLinearTweener.h"

#include <algorithm>

#include "engine/time/Time.h"

namespace Tolvar::SDK {

void FloatLinearTweener::Describe(TypeBuilder<FloatLinearTweener>& type) {
    type.Name("Tolvar.SDK.FloatLinearTweener")
        .Base<Tweener>()
        .Field("value", &FloatLinearTweener::value)
        .Field("from", &FloatLinearTweener::from)
        .Field("to", &FloatLinearTweener::to)
        .Field("forwardSpeed", &FloatLinearTweener::forwardSpeed)
        .Field("reverseSpeed", &FloatLinearTweener::reverseSpeed);
}

void FloatLinearTweener::Set(float newValue, float newFrom, float newTo, float newForwardSpeed, float newReverseSpeed,
                             const Action<float>& applyValue, const Action<bool>& finished) {
    // Assigned directly, so no listener hears of the new starting value until the next step or
    // jump.
    value = newValue;
    from = newFrom;
    to = newTo;
    forwardSpeed = newForwardSpeed;
    reverseSpeed = newReverseSpeed;
    onApplyValue.Clear();
    onApplyValue.Add(applyValue);
    onFinished.Clear();
    onFinished.Add(finished);
}

void FloatLinearTweener::ResetToBeginning() {
    Tweener::ResetToBeginning();
    SetValue(from);
}

void FloatLinearTweener::SetToFinished() {
    Tweener::SetToFinished();
    SetValue(to);
}

bool FloatLinearTweener::StepTo(float target, float speed) {
    const float step = static_cast<float>(Time::Delta()) * speed;
    // Clamping prevents overshoot: from 0.9 towards 1 with a step of 0.2, the value becomes 1, not
    // 1.1. It lands exactly on the target, which makes the equality test below reliable. The speed
    // must be positive in both directions.
    SetValue(value < target ? std::min(value + step, target) : std::max(value - step, target));
    return value == target;
}

void FloatLinearTweener::SetValue(float newValue) {
    value = newValue;
    onApplyValue.Raise(value);
}

}  // namespace Tolvar::SDK
