#pragma once

#include <algorithm>

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK::ExRect {

/// Returns the largest rectangle with the aspect ratio of `boxSize` that fits in `parent`, centred in it.
inline Rectangle FitInRect(const Rectangle& parent, Vec2 boxSize) {
    const Vec2 size = boxSize * std::min(parent.size.x / boxSize.x, parent.size.y / boxSize.y);
    return {parent.Center() - size * 0.5f, size};
}

}  // namespace Tolvar::SDK::ExRect
