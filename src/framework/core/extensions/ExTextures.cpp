/*
 * Finds the visible part of an image by testing the alpha of each pixel in the source area, which
 * is first clamped to the picture.
 */
#include "core/extensions/ExTextures.h"

#include <algorithm>

#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

Rectangle ExTextures::FindTrimRect(const Gpu::Pixels& pixels, std::optional<Rectangle> source, bool flip) {
    Cell from, to{pixels.width - 1, pixels.height - 1};
    if (source) {
        from = {std::max(ToInt(source->Left()), 0), std::max(ToInt(source->Bottom()), 0)};
        to = {std::min(ToInt(source->Right()), to.x), std::min(ToInt(source->Top()), to.y)};
    }
    // The corners start swapped, so that the first visible pixel replaces both.
    Cell low = to, high = from;
    for (int y = from.y; y <= to.y; ++y) {
        for (int x = from.x; x <= to.x; ++x) {
            if (pixels.At(x, y).a == 0) continue;
            low = {std::min(low.x, x), std::min(low.y, y)};
            high = {std::max(high.x, x), std::max(high.y, y)};
        }
    }
    const auto toPoint = [](Cell cell) { return Vec2{static_cast<float>(cell.x), static_cast<float>(cell.y)}; };
    // Both corners are inclusive, hence the added 1. In a picture 10 high, rows 2 to 4 give a
    // height of 3 and, flipped, start at 10 - 4 - 1 = 5.
    return {toPoint({low.x, flip ? pixels.height - high.y - 1 : low.y}), toPoint(high - low + Cell{1, 1})};
}

}  // namespace Tolvar::SDK
