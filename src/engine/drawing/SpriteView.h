#pragma once

#include "engine/drawing/Drawable.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

/// Draws a sprite in its object's plane, with the pivot at the object's position.
class SpriteView final : public Drawable {
public:
    static void Describe(TypeBuilder<SpriteView>& type);

    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> newSprite);
    Color GetColor() const { return color; }
    void SetColor(Color newColor) { color = newColor; }
    /// Returns the size in units, by default the sprite's own. Other sizes are nine-sliced.
    Vec2 Size() const;
    void SetSize(Vec2 newSize);
    /// Mirrored about the pivot.
    bool IsMirroredX() const { return mirroredX; }
    bool IsMirroredY() const { return mirroredY; }
    void SetMirrored(bool x, bool y = false);

    Bounds WorldBounds() const override;
    void Draw(Gpu::Pass& pass, const Camera& camera) override;

private:
    Vec2 Place(Vec2 inPicture) const;

    Ref<Sprite> sprite;
    Color color;
    Vec2 size;  // zero means the sprite's own size
    bool mirroredX = false, mirroredY = false;
};

}  // namespace Engine
