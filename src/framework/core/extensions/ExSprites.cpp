/*
 * Turns sprites into drawing rectangles with matching texture coordinates. GetSpriteCache works
 * out the untrimmed area from the trimmed one; the pivot form of GetSpriteRect and the UVs
 * overload with a flag build on it. The fitting form leaves placement to ExRect and needs only the
 * sprite's size and coordinates.
 */
#include "core/extensions/ExSprites.h"

#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK {

Rectangle ExSprites::UVs(Ref<Sprite> sprite, Vec2 inset) {
    if (!sprite || !sprite->Picture()) return {{0, 0}, {1, 1}};
    const Vec2 texture = sprite->Picture()->Picture().Area().size, edge{inset.x / texture.x, inset.y / texture.y};
    const Rectangle uv = sprite->Uv();
    return {uv.position + edge, uv.size - edge * 2};
}

Rectangle ExSprites::UVs(Ref<Sprite> sprite, bool trimTransparency) {
    const std::optional<SpriteCache> cache = GetSpriteCache(sprite);
    return cache && !trimTransparency ? cache->UVFull : UVs(sprite);
}

Vec2 ExSprites::Size(const Sprite& sprite) { return sprite.Source().size; }

// Sprites are packed as rectangles, so computing this costs less than looking it up would.
std::optional<ExSprites::SpriteCache> ExSprites::GetSpriteCache(Ref<Sprite> sprite) {
    if (!sprite || !sprite->Picture()) return std::nullopt;
    const Vec2 texture = sprite->Picture()->Picture().Area().size, texel{1 / texture.x, 1 / texture.y};
    const Rectangle trim = sprite->Trim(), uv = sprite->Uv();
    // Stepping back by the trim offset finds where the untrimmed sprite would begin. With a trim
    // offset of 4 pixels in a texture 256 wide, a `uv` starting at 0.5 gives 0.5 - 4 / 256 =
    // 0.484375.
    return SpriteCache{{uv.position - trim.position * texel, sprite->Size() * texel},
                       uv,
                       {trim.position - sprite->Pivot() * sprite->Size(), trim.size}};
}

ExSprites::SpriteRect ExSprites::GetSpriteRect(Ref<Sprite> sprite, Vec2 position, Vec2 scale, bool trimTransparency) {
    const std::optional<SpriteCache> cache = GetSpriteCache(sprite);
    if (!cache) return {};
    const Rectangle pixels =
        trimTransparency ? cache->SpriteRectPivoted : Rectangle{-sprite->Pivot() * sprite->Size(), sprite->Size()};
    // The pixel rectangle has y upwards from the pivot, so its top, negated, becomes the starting
    // edge: a top of 5 at scale 2 begins 10 above `position`.
    SpriteRect placed{{position + scale * Vec2{pixels.Left(), -pixels.Top()}, scale * pixels.size},
                      UVs(sprite, trimTransparency)};
    // A negative scale has left the size in `rect` negative. Starting from the opposite edge makes
    // it positive over the same area, 10 with -4 becoming 6 with 4, while the same step turns the
    // positive `uvs` size negative, which mirrors the picture.
    for (float Vec2::* const axis : {&Vec2::x, &Vec2::y}) {
        if (scale.*axis >= 0) continue;
        for (Rectangle* const mirrored : {&placed.rect, &placed.uvs}) {
            mirrored->position.*axis += mirrored->size.*axis;
            mirrored->size.*axis *= -1;
        }
    }
    return placed;
}

ExSprites::SpriteRect ExSprites::GetSpriteRect(Ref<Sprite> sprite, const Rectangle& rect, bool trimTransparency,
                                               ExRect::ScaleMode mode) {
    if (!sprite || !sprite->Picture()) return {};
    const Vec2 pixels = trimTransparency ? Size(*sprite) : sprite->Size();
    const Rectangle fitted = ExRect::FitInRect(rect, pixels, mode);
    // Both axes are scaled alike, so the height alone yields the factor.
    return {fitted, UVs(sprite, trimTransparency), fitted.size.y / pixels.y};
}

}  // namespace Tolvar::SDK
