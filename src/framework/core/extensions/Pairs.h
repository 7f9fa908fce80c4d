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
    float Left = 0, Right = 0;

    bool InRange(float value) const { return Left <= value && value <= Right; }
    /// Returns a random value; both ends are inclusive.
    float GetRandom() const;
    bool operator==(const FloatPair&) const = default;
};

/// A range of integers.
struct IntPair {
    int Left = 0, Right = 0;

    bool InRange(int value) const { return Left <= value && value <= Right; }
    /// Returns a random value, excluding `Right` unless it equals `Left`.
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
