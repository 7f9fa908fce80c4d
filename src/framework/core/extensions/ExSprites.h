#pragma once

#include <optional>

#include "core/Core.h"
#include "core/extensions/ExRect.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class Sprite;
}

namespace Tolvar::SDK::ExSprites {

/// Returns the sprite's texture coordinates, shrunk by `inset` pixels on each side; half a pixel prevents bleeding from
/// neighbours in the atlas. Without a sprite it returns the whole texture.
Rectangle UVs(Ref<Sprite> sprite, Vec2 inset = {});

/// Returns the texture coordinates of the visible part, or of the whole sprite with its transparent margins.
Rectangle UVs(Ref<Sprite> sprite, bool trimTransparency);
/// Returns the size of the visible part in pixels.
Vec2 Size(const Sprite& sprite);

struct SpriteCache {
    Rectangle UVFull, UVTrimmed;
    Rectangle SpriteRectPivoted;  // the visible part in pixels, relative to the pivot
};
/// Returns nothing if the sprite or its texture is missing.
std::optional<SpriteCache> GetSpriteCache(Ref<Sprite> sprite);

/// Where a sprite is drawn, in coordinates whose y grows downwards. Both rectangles are zero for a missing sprite.
struct SpriteRect {
    Rectangle rect, uvs;
    float scale = 1;
};
/// Puts the sprite's pivot at `position`. A negative scale mirrors the texture coordinates.
SpriteRect GetSpriteRect(Ref<Sprite> sprite, Vec2 position, Vec2 scale, bool trimTransparency = true);
/// Fits the sprite into `rect`.
SpriteRect GetSpriteRect(Ref<Sprite> sprite, const Rectangle& rect, bool trimTransparency = true,
                         ExRect::ScaleMode mode = ExRect::ScaleMode::FitInParent);

}  // namespace Tolvar::SDK::ExSprites
