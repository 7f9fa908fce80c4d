/*
 * Clamps a value, stores it and hands it to the subclass's Show; an animation is a routine that
 * sends its intermediate values through the same SetValue.
 */
#include "gui/sliders/Slider.h"

#include <algorithm>

#include "engine/time/Time.h"

namespace Tolvar::SDK {

void Slider::Describe(TypeBuilder<Slider>& type) {
    type.Base<Component>().Property("Value", &Slider::Value).Operation("SetValue", &Slider::SetValue);
}

void Slider::SetValue(float newValue) {
    value = newValue > 0 ? std::min(newValue, 1.0f) : 0;  // NaN becomes 0
    Show(value);
}

void Slider::SetAnimated(float target, float seconds, Ease ease, bool useFixedUpdate) {
    Restart(routine, Animate(target, seconds, ease, useFixedUpdate));
    if (!IsActiveAndEnabled()) SetValue(target);
}

Routine<> Slider::Animate(float target, float seconds, Ease ease, bool useFixedUpdate) {
    const float from = value;
    // With a duration of 0 or less the loop is skipped and the target is set at once.
    for (double passed = 0; passed < seconds;) {
        SetValue(from + (target - from) * Eased(ease, static_cast<float>(passed / seconds)));
        co_await (useFixedUpdate ? FixedStep() : Frame());
        passed += Time::Delta();
    }
    // The last step usually overshoots the duration, so the exact target is set separately.
    SetValue(target);
}

}  // namespace Tolvar::SDK
