/*
 * Computes easing curves and looks them up by their number. The accelerating shapes are written
 * out by hand, and the templates Out and InOut derive the other variants from them by mirroring.
 * The results meet in one table whose order must follow the enumerators of Ease, since the number
 * is used as the index.
 */
#include "engine/animation/Ease.h"

#include <algorithm>
#include <iterator>

#include "engine/math/Math.h"

namespace Engine {

namespace {

float Linear(float t) { return t; }

template<int Power>
float PowerIn(float t) {
    float result = t;
    for (int i = 1; i < Power; ++i) result *= t;
    return result;
}

float SineIn(float t) { return 1 - std::cos(t * Pi / 2); }
// The formula alone would leave 2^-10, about 0.001, at the start.
float ExpoIn(float t) { return t <= 0 ? 0 : std::exp2(10 * (t - 1)); }
// The limit keeps the root from becoming NaN when t is slightly above 1.
float CircIn(float t) { return 1 - std::sqrt(std::max(0.0f, 1 - t * t)); }

// Follows parabolic arcs backwards from the end. Neighbouring arcs meet at 0: where `left` is 1 /
// 2.75, the first gives 1 - 7.5625 / 7.5625 = 0.
float BounceIn(float t) {
    constexpr float Steepness = 7.5625f, Unit = 2.75f;
    float left = 1 - t;
    if (left < 1 / Unit) return 1 - Steepness * left * left;
    if (left < 2 / Unit) return left -= 1.5f / Unit, 1 - (Steepness * left * left + 0.75f);
    if (left < 2.5f / Unit) return left -= 2.25f / Unit, 1 - (Steepness * left * left + 0.9375f);
    return left -= 2.625f / Unit, 1 - (Steepness * left * left + 0.984375f);
}

// Moves back by a tenth before going forward. The in-out variant needs a larger swing for the same overshoot.
float BackIn(float t, float swing) { return t * t * ((swing + 1) * t - swing); }
// The lowest point is about -0.1, near t = 0.42. The larger swing below reaches about -0.2, which
// InOut halves.
float BackIn(float t) { return BackIn(t, 1.70158f); }
float HalfBackIn(float t) { return BackIn(t, 1.70158f * 1.525f); }

float ElasticIn(float t, float period) {
    // Sets the start to exactly 0; with a period of 0.3 the formula would give about -0.0005.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - period / 4) * 2 * Pi / period);
}
float ElasticIn(float t) { return ElasticIn(t, 0.3f); }
float HalfElasticIn(float t) { return ElasticIn(t, 0.45f); }

template<EaseFunction In>
float Out(float t) {
    return 1 - In(1 - t);
}
template<EaseFunction In>
float InOut(float t) {
    // With PowerIn<2>, 0.75 gives 1 - 0.25 / 2 = 0.875.
    return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

float Spring(float t) {
    // Above 1, the power below would have a negative base and yield NaN.
    t = Clamp01(t);
    const float swing = std::sin(t * Pi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f);
    return (swing + t) * (1 + 1.2f * (1 - t));
}

float Punch(float t) { return t <= 0 || t >= 1 ? 0 : std::exp2(-10 * t) * std::sin(t * 2 * Pi / 0.3f); }

constexpr EaseFunction Functions[] = {
    PowerIn<2>, Out<PowerIn<2>>, InOut<PowerIn<2>>,     //
    PowerIn<3>, Out<PowerIn<3>>, InOut<PowerIn<3>>,     //
    PowerIn<4>, Out<PowerIn<4>>, InOut<PowerIn<4>>,     //
    PowerIn<5>, Out<PowerIn<5>>, InOut<PowerIn<5>>,     //
    SineIn,     Out<SineIn>,     InOut<SineIn>,         //
    ExpoIn,     Out<ExpoIn>,     InOut<ExpoIn>,         //
    CircIn,     Out<CircIn>,     InOut<CircIn>,         //
    Linear,     Spring,                                 //
    BounceIn,   Out<BounceIn>,   InOut<BounceIn>,       //
    BackIn,     Out<BackIn>,     InOut<HalfBackIn>,     //
    ElasticIn,  Out<ElasticIn>,  InOut<HalfElasticIn>,  //
    Punch,
};
// Catches a missing or surplus entry, but not two entries in the wrong order.
static_assert(std::size(Functions) == static_cast<size_t>(Ease::punch) + 1);

}  // namespace

EaseFunction FunctionOf(Ease ease) {
    // A negative number becomes a huge one here, so the one comparison covers both ends of the
    // range.
    const auto number = static_cast<size_t>(ease);
    return number < std::size(Functions) ? Functions[number] : Linear;
}

}  // namespace Engine
