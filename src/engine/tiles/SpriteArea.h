#pragma once

#include "engine/drawing/Sprite.h"

namespace Engine {

/// Returns the visible part of a sprite in units, measured from its pivot.
inline Rectangle LocalAreaOf(const Sprite& sprite) {
    const Rectangle trim = sprite.Trim();
    const float pixelsPerUnit = sprite.PixelsPerUnit();
    return {(trim.position - sprite.Size() * sprite.Pivot()) / pixelsPerUnit, trim.size / pixelsPerUnit};
}

}  // namespace Engine
