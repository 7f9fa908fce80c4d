#pragma once

#include <vector>

#include "engine/values/Value.h"

namespace Engine {

/// A keyframed function of time with smooth or linear interpolation. It is constant before the first key and after the
/// last. Two keys with the same time make a step.
///
/// Content files hold a list of keys, [time, value], or with slopes [time, value, before, after]; or just a number.
class Curve {
public:
    struct Key {
        static constexpr float Straight = std::numeric_limits<float>::quiet_NaN();

        float time = 0, value = 0;
        float slopeBefore = Straight, slopeAfter = Straight;  // change of value per unit of time
    };

    Curve() = default;
    /// The keys must be sorted by time.
    Curve(std::vector<Key> sortedKeys) : keys(std::move(sortedKeys)) {}

    /// Evaluates the curve. Returns 0 if it has no keys.
    float At(float time) const;
    /// The time of the last key.
    float End() const { return keys.empty() ? 0 : keys.back().time; }
    bool IsEmpty() const { return keys.empty(); }
    const std::vector<Key>& Keys() const { return keys; }

private:
    std::vector<Key> keys;
};

Value ToValue(const Curve& curve);
const char* FromValue(Curve& curve, const Value& value);

}  // namespace Engine
