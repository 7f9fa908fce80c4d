#pragma once

#include "presentation/tweeners/Tweener.h"

namespace Tolvar::SDK {

/// Moves a number between two values at constant speed.
class FloatLinearTweener final : public Tweener {
public:
    static void Describe(TypeBuilder<FloatLinearTweener>& type);

    /// Sets the value, range and speeds (per second) without starting the tween.
    void Set(float newValue, float newFrom, float newTo, float newForwardSpeed, float newReverseSpeed,
             const Action<float>& applyValue, const Action<bool>& finished = {});
    void ResetToBeginning() override;
    void SetToFinished() override;

    float value = 0, from = 0, to = 0;
    float forwardSpeed = 0, reverseSpeed = 0;
    /// Raised with each new value.
    Event<float> onApplyValue;

protected:
    bool TweenForward() override { return StepTo(to, forwardSpeed); }
    bool TweenReverse() override { return StepTo(from, reverseSpeed); }

private:
    bool StepTo(float target, float speed);
    void SetValue(float newValue);
};

}  // namespace Tolvar::SDK
