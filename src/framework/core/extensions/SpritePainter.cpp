/*
 * Turns draws into a texture, a rectangle and texture coordinates for the output. The overloads
 * that place or fit a sprite compute both rectangles, then call the one that takes `uvs`, which
 * ends in Fill; grid lines go to Fill directly. Fill applies the innermost material or else the
 * painter's colour, then the clip area, and flips y for the target.
 */
#include "core/extensions/SpritePainter.h"

#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK {

// The lambda holds the pass by reference, so the pass must outlive the painter.
SpritePainter::SpritePainter(Gpu::Pass& pass, float height)
    : SpritePainter([&pass](const Gpu::Paint& paint, const Rectangle& place,
                            const Rectangle& uvs) { pass.Draw(paint, place, uvs); },
                    height) {}

void SpritePainter::Draw(Ref<Sprite> sprite, Vec2 position, Vec2 scale, bool clip) {
    const ExSprites::SpriteRect placed = ExSprites::GetSpriteRect(sprite, position, scale);
    Draw(sprite, placed.rect, placed.uvs, clip);
}

void SpritePainter::Draw(Ref<Sprite> sprite, const Rectangle& rect, bool trimTransparency, ExRect::ScaleMode mode,
                         bool clip) {
    const ExSprites::SpriteRect fitted = ExSprites::GetSpriteRect(sprite, rect, trimTransparency, mode);
    Draw(sprite, fitted.rect, fitted.uvs, clip);
}

void SpritePainter::Draw(Ref<Sprite> sprite, const Rectangle& rect, const Rectangle& uvs, bool clip) {
    if (sprite && sprite->Picture()) Fill(&sprite->Picture()->Picture(), rect, uvs, clip);
}

bool SpritePainter::DrawSpriteCulled(Ref<Sprite> sprite, const Rectangle& rect, const Rectangle& uvs,
                                     const Rectangle& cullRect, bool clip) {
    const std::optional<Rectangle> kept = ExRect::GetOverlapArea(rect, cullRect);
    // Without an overlap the whole sprite is cut away, which counts as a cut.
    if (!kept) return true;
    // Texture coordinates grow upwards, so they start at the edge with the larger y.
    const Vec2 perPixel{uvs.size.x / rect.size.x, uvs.size.y / rect.size.y};
    // If y runs from 0 to 100, the cull area ends at 60 and `uvs` is 1 high, 40 pixels go: the
    // coordinates start 0.4 higher and span 0.6.
    const Vec2 cut{kept->Left() - rect.Left(), rect.Top() - kept->Top()};
    Draw(sprite, *kept, Rectangle{uvs.position + cut * perPixel, kept->size * perPixel}, clip);
    return rect.Left() < cullRect.Left() || rect.Right() > cullRect.Right() || rect.Bottom() < cullRect.Bottom() ||
           rect.Top() > cullRect.Top();
}

void SpritePainter::DrawGrid(const Rectangle& rect, Cell gridSize) {
    constexpr Rectangle Whole{{0, 0}, {1, 1}};
    const auto share = [](int line, int cells) {
        return static_cast<float>(line) / static_cast<float>(std::max(cells, 1));
    };
    // Counts down to 0 inclusive: 4 cells across 200 pixels give lines at 200, 150, 100, 50 and 0.
    for (int n = gridSize.x; n >= 0; --n)
        Fill(nullptr, ExRect::Slice(rect, rect.size.x * share(n, gridSize.x), 1), Whole, false);
    for (int n = gridSize.y; n >= 0; --n) {
        Fill(nullptr, ExRect::Down(ExRect::Height(rect, rect.size.y * share(n, gridSize.y)), 1), Whole, false);
    }
}

void SpritePainter::EndMaterial() {
    if (!materialStack.empty()) materialStack.pop_back();
}

void SpritePainter::Fill(const Gpu::Texture* texture, const Rectangle& rect, const Rectangle& uvs, bool clip) {
    Gpu::Paint paint{.texture = texture, .color = color};
    if (!materialStack.empty()) {
        paint = materialStack.back().material->Paint(texture);
        // The tint was fixed by BeginMaterial, so later changes to `color` don't affect it.
        paint.color = materialStack.back().color;
    }
    // Must follow the material, which replaces the whole paint.
    if (clip && clipArea) paint.clip = ToTarget(*clipArea);
    output(paint, ToTarget(rect), uvs);
}

}  // namespace Tolvar::SDK
