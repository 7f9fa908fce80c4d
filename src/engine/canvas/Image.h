#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/drawing/Sprite.h"

namespace Engine {

/// Shows a sprite, or a plain colour while it has none, over the whole rectangle. The edges that a sprite keeps when it
/// is stretched are kept here too.
class Image : public Graphic {
public:
    /// Which way the picture grows as its fill does.
    enum class Fill { Whole, ToRight, ToLeft, Up, Down, Clockwise, CounterClockwise };

    static void Describe(TypeBuilder<Image>& type);

    Ref<Sprite> GetSprite() const { return sprite; }
    void SetSprite(Ref<Sprite> newSprite);
    /// Shows as much of the rectangle as fits the sprite's shape instead of stretching it.
    void SetKeepsShape(bool keeps);

    /// From 0 to 1: how much of the picture shows.
    float FillAmount() const { return fillAmount; }
    void SetFillAmount(float amount);
    /// A fill around the middle starts so many degrees clockwise from the top.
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
