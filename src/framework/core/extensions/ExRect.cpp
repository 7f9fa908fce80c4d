/*
 * Fits, merges and intersects axis-aligned rectangles, building each result from its low corner
 * and a size, so far edges turn into a size by subtracting that corner.
 */
#include "core/extensions/ExRect.h"

#include <algorithm>

namespace Tolvar::SDK {

Rectangle ExRect::FitInRect(const Rectangle& parent, Vec2 boxSize, ScaleMode mode) {
    float scale = mode == ScaleMode::Original ? 1 : std::min(parent.size.x / boxSize.x, parent.size.y / boxSize.y);
    // The factor becomes a whole number or one over a whole number, always rounding towards the
    // smaller box: 2.7 gives 2, and 0.4 gives 1 / ceil(2.5), a third.
    if (mode == ScaleMode::FitInParentPixelPerfect) scale = scale >= 1 ? std::floor(scale) : 1 / std::ceil(1 / scale);
    const Vec2 size = boxSize * scale;
    return {parent.Center() - size * 0.5f, size};
}

void ExRect::Encapsulate(Rectangle& rect, const Rectangle& add) {
    const Vec2 low{std::min(rect.Left(), add.Left()), std::min(rect.Bottom(), add.Bottom())};
    rect = {low, Vec2{std::max(rect.Right(), add.Right()), std::max(rect.Top(), add.Top())} - low};
}

void ExRect::Encapsulate(std::optional<Rectangle>& rect, const Rectangle& add) {
    // Starting from `add` rather than a zero rectangle keeps the origin out of the result; the
    // merge below then changes nothing.
    if (!rect) rect = add;
    Encapsulate(*rect, add);
}

std::optional<Rectangle> ExRect::GetOverlapArea(const Rectangle& a, const Rectangle& b) {
    if (!a.Overlaps(b)) return std::nullopt;
    const Vec2 low{std::max(a.Left(), b.Left()), std::max(a.Bottom(), b.Bottom())};
    return Rectangle{low, Vec2{std::min(a.Right(), b.Right()), std::min(a.Top(), b.Top())} - low};
}

}  // namespace Tolvar::SDK
