/*
 * Computes where a sprite lies in its texture and in a stretched picture. Cuts works in pixels of
 * the untrimmed image: it takes four lines per axis, limits them to the area that packing left,
 * moves them with Stretch and pairs them with texture coordinates. SpriteView builds its vertices
 * from the result.
 */
#include "engine/drawing/Sprite.h"

#include <algorithm>

#include "engine/assets/Assets.h"

namespace Engine {

namespace {

// Maps the pixel coordinate `from` to its position along one axis of the stretched image.
float Stretch(float from, float length, float firstEdge, float lastEdge, float newLength, float shrink) {
    const float edges = firstEdge + lastEdge;
    if (from <= firstEdge) return from * shrink;
    if (from >= length - lastEdge) return newLength - (length - from) * shrink;
    // Only reached between the edges, so the divisor is above zero. Position 15 of 30 with edges
    // of 10, stretched to 50 without shrinking, gives 10 + 5 * 30 / 10 = 25.
    return firstEdge * shrink + (from - firstEdge) * (newLength - edges * shrink) / (length - edges);
}

}  // namespace

void Sprite::Describe(TypeBuilder<Sprite>& type) { type.Name("Sprite").Base<Asset>(); }

Ref<Texture> Sprite::Picture() const {
    if (!texture) Assets::AskFor(*this);
    return texture;
}

Owned<Sprite> Sprite::Make(Texture& texture, float pixelsPerUnit, Vec2 pivot) {
    return Make(texture, texture.Picture().Area(), pixelsPerUnit, pivot);
}

Owned<Sprite> Sprite::Make(Texture& texture, const Rectangle& source, float pixelsPerUnit, Vec2 pivot,
                           const SpriteBorder& border) {
    Owned<Sprite> sprite = MakeOwned<Sprite>();
    sprite->texture = &texture;
    sprite->source = source;
    // The source area counts as the whole untrimmed image here, and `trim` keeps its default.
    sprite->size = source.size;
    sprite->pivot = pivot;
    sprite->border = border;
    sprite->pixelsPerUnit = pixelsPerUnit;
    return sprite;
}

Rectangle Sprite::Uv() const {
    if (!texture) return {{0, 0}, {1, 1}};
    const Vec2 texel{1 / static_cast<float>(texture->Width()), 1 / static_cast<float>(texture->Height())};
    return {source.position * texel, source.size * texel};
}

std::array<Sprite::Cut, 4> Sprite::Cuts(Vec2 stretchedSize, float unitsPerPixel) const {
    const Rectangle uv = Uv();
    const Vec2 uvPerPixel{uv.size.x / source.size.x, uv.size.y / source.size.y},
        newSize = stretchedSize / unitsPerPixel;
    const Rectangle visible = Trim();
    const float x[] = {visible.Left(), border.left, size.x - border.right, visible.Right()};
    const float y[] = {visible.Bottom(), border.bottom, size.y - border.top, visible.Top()};
    // If even the borders don't fit, shrink them equally on both axes, so that round corners stay round.
    const Vec2 edges{border.left + border.right, border.bottom + border.top};
    // Edges of 20 in a new width of 10 give 0.5. An axis without edges sets no limit, which also
    // avoids a division by zero.
    const float shrink = std::min({1.0f, edges.x > 0 ? newSize.x / edges.x : 1, edges.y > 0 ? newSize.y / edges.y : 1});
    std::array<Cut, 4> cuts;
    for (size_t i = 0; i < 4; ++i) {
        // Trimmed edges have no pixels in the texture. With a left border of 10 and a visible area
        // from 12, the first two lines both lie at 12 and the column between them is empty.
        const Vec2 from{std::clamp(x[i], visible.Left(), visible.Right()),
                        std::clamp(y[i], visible.Bottom(), visible.Top())};
        cuts[i] = {Vec2{Stretch(from.x, size.x, border.left, border.right, newSize.x, shrink),
                        Stretch(from.y, size.y, border.bottom, border.top, newSize.y, shrink)} *
                       unitsPerPixel,
                   uv.position + (from - visible.position) * uvPerPixel};
    }
    return cuts;
}

}  // namespace Engine
