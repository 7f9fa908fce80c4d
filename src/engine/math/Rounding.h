#pragma once

#include <cmath>
#include <concepts>
#include <limits>
#include <optional>

/// Conversions to integers that, unlike a plain cast, are defined for values out of range.
namespace Engine {

/// The nearest whole number; a half goes to the even neighbour (2.5 to 2, 3.5 to 4).
inline double RoundEven(double value) { return std::nearbyint(value); }
inline float RoundEven(float value) { return std::nearbyint(value); }

/// Truncates towards zero. NaN gives 0, either infinity gives the smallest int, and other values are clamped.
inline int ToInt(double value) {
    constexpr int Smallest = std::numeric_limits<int>::min(), Largest = std::numeric_limits<int>::max();
    if (value > Smallest && value < Largest) return static_cast<int>(value);
    if (std::isnan(value)) return 0;
    return value > 0 && !std::isinf(value) ? Largest : Smallest;
}

inline int RoundToInt(double value) { return ToInt(RoundEven(value)); }

/// Converts to float and then rounds, as designers' formulas require (0.49999999 gives 0).
inline int NarrowThenRound(double value) { return RoundToInt(static_cast<float>(value)); }

/// Rounds half to even. Returns nothing if the result doesn't fit the type.
template<std::integral Integer>
std::optional<Integer> RoundIfFits(double value) {
    // The largest 64-bit integers have no double of their own, but the powers of two just past them do.
    const double end = std::ldexp(1.0, std::numeric_limits<Integer>::digits);
    const double start = std::is_signed_v<Integer> ? -end : 0;
    const double rounded = RoundEven(value);
    if (!(rounded >= start && rounded < end)) return std::nullopt;
    return static_cast<Integer>(rounded);
}

}  // namespace Engine
