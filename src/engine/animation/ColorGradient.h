#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/types/Type.h"

namespace Engine {

/// A colour that changes along a share from 0 to 1. It is blended linearly between its keys, and white without any.
struct ColorGradient {
    static void Describe(TypeBuilder<ColorGradient>& type) { type.Field("keys", &ColorGradient::keys); }

    /// Pairs of a share and a colour, in ascending order of shares.
    std::vector<std::pair<float, Color>> keys;

    Color At(float share) const {
        if (keys.empty()) return White;
        if (share <= keys[0].first) return keys[0].second;
        for (size_t i = 1; i < keys.size(); ++i) {
            const auto& [from, fromColor] = keys[i - 1];
            const auto& [to, toColor] = keys[i];
            if (share < to) return Lerp(fromColor, toColor, (share - from) / (to - from));
        }
        return keys.back().second;
    }
};

}  // namespace Engine
