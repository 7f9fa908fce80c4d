#pragma once

#include "core/Core.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

/// Two values of any type that data files can hold.
template<class T>
struct Pair {
    static void Describe(TypeBuilder<Pair>& type) { type.Field("Left", &Pair::Left).Field("Right", &Pair::Right); }

    T Left{}, Right{};

    bool operator==(const Pair&) const = default;
};

/// A range that a designer gives, as in [0.5, 2].
struct FloatPair {
    float left = 0, right = 0;

    bool InRange(float value) const { return left <= value && value <= right; }
    /// Returns a random value; both ends are inclusive.
    float GetRandom() const;
    bool operator==(const FloatPair&) const = default;
};

/// A range of integers.
struct IntPair {
    int left = 0, right = 0;

    bool InRange(int value) const { return left <= value && value <= right; }
    /// Returns a random value, excluding `right` unless it equals `left`.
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
