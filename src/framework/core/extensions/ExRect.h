#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK::ExRect {

enum class ScaleMode {
    Original,                // keeps the size, even if it sticks out
    FitInParent,             // the largest size with the same aspect ratio that fits
    FitInParentPixelPerfect  // the largest whole multiple or whole fraction of the size that fits
};

/// Returns a box of `boxSize`, scaled as `mode` says and centred in `parent`.
Rectangle FitInRect(const Rectangle& parent, Vec2 boxSize, ScaleMode mode = ScaleMode::FitInParent);

/// These grow `rect` to cover `add`.
void Encapsulate(Rectangle& rect, const Rectangle& add);
void Encapsulate(std::optional<Rectangle>& rect, const Rectangle& add);
/// Returns the common area, or nothing if the rectangles are apart or only touch.
std::optional<Rectangle> GetOverlapArea(const Rectangle& a, const Rectangle& b);

inline Rectangle ToRectXZ(const Bounds& box) { return {{box.Minimum().x, box.Minimum().z}, {box.size.x, box.size.z}}; }
inline Rectangle ToRectXY(const Bounds& box) { return {{box.Minimum().x, box.Minimum().y}, {box.size.x, box.size.y}}; }

// Layout helpers for coordinates whose y grows downwards.

/// These return a column of the rectangle that begins `offset` from its left edge.
inline Rectangle Slice(const Rectangle& rect, float offset, float width, float height) {
    return {rect.position + Vec2{offset, 0}, {width, height}};
}
inline Rectangle Slice(const Rectangle& rect, float offset, float width) {
    return Slice(rect, offset, width, rect.size.y);
}
inline Rectangle Slice(const Rectangle& rect, float width) { return Slice(rect, 0, width); }
/// These return the neighbour to the right or below.
inline Rectangle Right(const Rectangle& rect, float width) { return Slice(rect, rect.size.x, width); }
inline Rectangle Right(const Rectangle& rect) { return Right(rect, rect.size.x); }
inline Rectangle Down(const Rectangle& rect, float height) {
    return {rect.position + Vec2{0, rect.size.y}, {rect.size.x, height}};
}
inline Rectangle Down(const Rectangle& rect) { return Down(rect, rect.size.y); }
inline Rectangle Height(const Rectangle& rect, float height) { return {rect.position, {rect.size.x, height}}; }
/// Shrinks the rectangle by `padding` on every side.
inline Rectangle Padding(const Rectangle& rect, float padding) {
    return {rect.position + Vec2{padding, padding}, rect.size - Vec2{padding, padding} * 2};
}

}  // namespace Tolvar::SDK::ExRect
