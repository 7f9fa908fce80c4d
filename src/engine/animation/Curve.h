#pragma once

#include <vector>

#include "engine/values/Value.h"

namespace Engine {

/// A number that changes along a time or a share, drawn by a designer: keys with a smooth or straight way between them.
/// Before the first key and after the last it stays as it is there. Two keys at one time make a jump.
///
/// Content files hold a list of keys, [time, value], or with slopes [time, value, before, after]; or just a number.
class Curve {
public:
    struct Key {
        static constexpr float Straight = std::numeric_limits<float>::quiet_NaN();

        float time = 0, value = 0;
        float slopeBefore = Straight, slopeAfter = Straight;  // value per time
    };

    Curve() = default;
    /// In order of time.
    Curve(std::vector<Key> sortedKeys) : keys(std::move(sortedKeys)) {}

    /// 0 on a curve without keys.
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
