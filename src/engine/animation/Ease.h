#pragma once

namespace Engine {

/// How a movement gathers and loses speed, by the names and numbers of content files.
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
    punch,  // swings about its beginning and ends there
};

/// Turns a share of the time into a share of the way, which may lie beyond both ends.
using EaseFunction = float (*)(float share);

/// The plain function of an ease; linear for a number that has none.
EaseFunction FunctionOf(Ease ease);
inline float Eased(Ease ease, float share) { return FunctionOf(ease)(share); }

}  // namespace Engine
