#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

/// Fills its rectangle with a sprite, or with a plain colour if it has none. Sprite borders are nine-sliced.
class Image : public Graphic {
public:
    /// Which way the picture grows as its fill does.
    enum class Fill { Whole, ToRight, ToLeft, Up, Down, Clockwise, CounterClockwise };

    static void Describe(TypeBuilder<Image>& type);

    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> newSprite);
    /// Sets whether the sprite keeps its aspect ratio instead of being stretched.
    void SetKeepsShape(bool keeps);

    /// Returns the visible fraction of the image, from 0 to 1.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);
    /// Sets the fill direction. A radial fill starts `startDegrees` clockwise from the top.
    void SetFill(Fill newFill, float startDegrees = 0);

    LayoutWish Wish(Axis axis) const override;

protected:
    void Build(GraphicMesh& mesh, const Rectangle& area) override;
    const Gpu::Texture& Picture() const override;
    bool HasAged(float pixelsPerUnit, float usualPixelsPerUnit) override;

private:
    void AddSprite(GraphicMesh& mesh, const Rectangle& area) const;
    void CutToFill(GraphicMesh& mesh, const Rectangle& area) const;

    Ref<Sprite> sprite;
    bool keepsShape = false;
    Fill fill = Fill::Whole;
    float fillAmount = 1, fillStart = 0;
    Ref<Texture> builtWith;
};

}  // namespace Engine
