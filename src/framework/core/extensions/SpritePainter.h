#pragma once

#include <functional>
#include <vector>

#include "core/extensions/ExSprites.h"
#include "engine/gpu/Pass.h"

namespace Engine {
class Material;
}

namespace Tolvar::SDK {

/// Draws sprites in immediate mode, for overlays and tools. Coordinates are pixels from the upper left. A painter
/// lives for one repaint.
class SpritePainter {
public:
    /// Receives each rectangle in the target's own pixels, from the lower left.
    using Output = std::function<void(const Gpu::Paint& paint, const Rectangle& place, const Rectangle& uvs)>;

    /// `height` is that of the target, in pixels.
    SpritePainter(Gpu::Pass& pass, float height);
    SpritePainter(Output target, float height) : output(std::move(target)), targetHeight(height) {}

    /// Tints what is drawn without a material.
    Color color;
    /// Limits the draws that ask for clipping.
    std::optional<Rectangle> clipArea;

    /// Draws the sprite with its pivot at `position`.
    void Draw(Ref<Sprite> sprite, Vec2 position, Vec2 scale, bool clip = false);
    /// Draws the sprite fitted into `rect`.
    void Draw(Ref<Sprite> sprite, const Rectangle& rect, bool trimTransparency = true,
              ExRect::ScaleMode mode = ExRect::ScaleMode::FitInParent, bool clip = false);
    /// Draws a part of the sprite's texture.
    void Draw(Ref<Sprite> sprite, const Rectangle& rect, const Rectangle& uvs, bool clip = false);
    /// Draws only what lies inside `cullRect`. Returns whether anything was cut away.
    bool DrawSpriteCulled(Ref<Sprite> sprite, const Rectangle& rect, const Rectangle& uvs, const Rectangle& cullRect,
                          bool clip = false);
    /// Draws lines one pixel wide around `gridSize` cells.
    void DrawGrid(const Rectangle& rect, Cell gridSize);
    /// Outlines are for an editor; in the game this draws nothing.
    void DrawOutline(const Rectangle& /*rect*/, float /*dotSize*/ = 8) {}

    /// Makes the following draws use the material, until the matching EndMaterial.
    void BeginMaterial(Ref<Material> material, Color tint) { materialStack.push_back({material, tint}); }
    void BeginMaterial(Ref<Material> material) { BeginMaterial(material, color); }
    void EndMaterial();

private:
    struct MaterialInfo {
        Ref<Material> material;
        Color color;
    };

    Rectangle ToTarget(const Rectangle& rect) const { return {{rect.Left(), targetHeight - rect.Top()}, rect.size}; }
    void Fill(const Gpu::Texture* texture, const Rectangle& rect, const Rectangle& uvs, bool clip);

    Output output;
    float targetHeight;
    std::vector<MaterialInfo> materialStack;
};

}  // namespace Tolvar::SDK
