#pragma once

#include "engine/math/Math.h"

#include <span>
#include <string_view>
#include <utility>

namespace Engine {

/// A pseudo-random number generator. Copy it to save its state, and assign the copy to restore it.
class Random {
public:
    constexpr explicit Random(uint64_t seed = 0) {
        // Spread the seed over the whole state, so that similar seeds give unrelated sequences.
        for (uint64_t& part : state) {
            seed += 0x9E3779B97F4A7C15;
            uint64_t mixed = (seed ^ seed >> 30) * 0xBF58476D1CE4E5B9;
            mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
            part = mixed ^ mixed >> 31;
        }
    }
    explicit Random(std::string_view seed);

    /// The generator that the whole game draws from.
    static Random& Shared() { return shared; }

    /// 64 random bits (xoshiro256**).
    constexpr uint64_t Next() {
        const uint64_t product = state[1] * 5, result = (product << 7 | product >> 57) * 9, carried = state[1] << 17;
        state[2] ^= state[0];
        state[3] ^= state[1];
        state[1] ^= state[2];
        state[0] ^= state[3];
        state[2] ^= carried;
        state[3] = state[3] << 45 | state[3] >> 19;
        return result;
    }

    /// Returns an integer from `first` (inclusive) up or down to `end` (exclusive), or `first` if they are equal.
    int Whole(int first, int end) {
        const int64_t span = static_cast<int64_t>(end) - first;
        const uint64_t steps = (Next() >> 32) * static_cast<uint64_t>(span < 0 ? -span : span) >> 32;
        return static_cast<int>(span < 0 ? first - static_cast<int64_t>(steps) : first + static_cast<int64_t>(steps));
    }
    /// Returns a number in [0, 1].
    float Unit() { return static_cast<float>(Next() >> 40) / 0xFFFFFF; }
    /// Returns a number in [0, 1).
    double UnitBelowOne() { return static_cast<double>(Next() >> 11) * 0x1p-53; }
    /// Returns a number between `a` and `b` inclusive, given in either order.
    float Between(float a, float b) { return std::lerp(a, b, Unit()); }

    Vec3 InBox(const Bounds& box);
    Vec2 InCircle(float radius = 1);

    /// Returns a random element. The list must not be empty.
    template<class List>
    auto& Pick(List& list) {
        return list[static_cast<size_t>(Whole(0, static_cast<int>(std::size(list))))];
    }
    template<class List>
    void Shuffle(List& list) {
        const int count = static_cast<int>(std::size(list));
        for (int i = 0; i < count; i++) {
            using std::swap;
            swap(list[static_cast<size_t>(i)], list[static_cast<size_t>(Whole(i, count))]);
        }
    }

    bool operator==(const Random&) const = default;

private:
    static Random shared;

    uint64_t state[4];
};

}  // namespace Engine
