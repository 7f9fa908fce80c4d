/*
 * Connects a canvas graphic with text writing: the overridden graphic hooks pass area, colour and
 * pixel density on to the writing code.
 */
#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Writing.h"

namespace Engine {

/// Shows a text on a canvas.
class Label : public Graphic, public Writing {
public:
    static void Describe(TypeBuilder<Label>& type);

    LayoutWish Wish(Axis axis) const override;

protected:
    void Build(GraphicMesh& mesh, const Rectangle& area) override { Write(area, GetColor(), mesh); }
    const Gpu::Texture& Picture() const override { return Lettering::Picture(); }
    bool HasAged(float pixelsPerUnit, float usualPixelsPerUnit) override {
        // The qualified name is needed, because a plain HasAged would call this override again
        // without end.
        return Writing::HasAged(pixelsPerUnit, usualPixelsPerUnit);
    }
    float SharpAt() const override { return PixelsPerUnit(); }
    void OnWritingChanged() override;
};

}  // namespace Engine
