#pragma once

#include "core/Core.h"
#include "engine/types/FieldTraits.h"

namespace Tolvar::SDK {

/// A range that a designer gives, as in [0.5, 2].
struct FloatPair {
    float left = 0, right = 0;

    bool InRange(float value) const { return left <= value && value <= right; }
    /// Both ends are drawn.
    float GetRandom() const;
    bool operator==(const FloatPair&) const = default;
};

/// The same in whole numbers.
struct IntPair {
    int left = 0, right = 0;

    bool InRange(int value) const { return left <= value && value <= right; }
    /// The right end is never drawn, unless both are equal.
    int GetRandom() const;
    bool operator==(const IntPair&) const = default;
};

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::FloatPair> {
    static const NumbersKind Kind;
};
template<>
struct Engine::FieldTraits<Tolvar::SDK::IntPair> {
    static const NumbersKind Kind;
};
