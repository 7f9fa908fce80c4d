#pragma once

namespace Engine {

/// The easing functions. Content files use these names and numbers.
enum class Ease : int {
    easeInQuad = 0,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInQuint,
    easeOutQuint,
    easeInOutQuint,
    easeInSine,
    easeOutSine,
    easeInOutSine,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInCirc,
    easeOutCirc,
    easeInOutCirc,
    linear,
    spring,
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,
    easeInElastic,
    easeOutElastic,
    easeInOutElastic,
    punch,  // oscillates around the start value and ends there
};

/// Maps normalised time (0 to 1) to progress, which may overshoot that range.
using EaseFunction = float (*)(float share);

/// Returns the function for `ease`, or the linear function for an unknown value.
EaseFunction FunctionOf(Ease ease);
inline float Eased(Ease ease, float share) { return FunctionOf(ease)(share); }

}  // namespace Engine
