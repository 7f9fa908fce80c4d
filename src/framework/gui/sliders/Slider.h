#pragma once

#include "core/Core.h"
#include "engine/animation/Ease.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Base of the components that display a value between 0 and 1.
class Slider : public Component {
public:
    static void Describe(TypeBuilder<Slider>& type);

    virtual float Value() const { return value; }
    /// Sets the value, clamped to [0, 1].
    virtual void SetValue(float newValue);
    /// Animates to `target` over `seconds`, or jumps there if the slider is inactive. `useFixedUpdate` advances it in
    /// fixed time steps, independent of the frame rate.
    void SetAnimated(float target, float seconds, Ease ease = Ease::linear, bool useFixedUpdate = false);

protected:
    virtual void Show(float share) = 0;

private:
    Routine<> Animate(float target, float seconds, Ease ease, bool useFixedUpdate);

    float value = 0;
    RoutineRef<> routine;
};

}  // namespace Tolvar::SDK
