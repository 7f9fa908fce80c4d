#pragma once

#include "engine/canvas/GraphicMesh.h"
#include "engine/canvas/Writing.h"
#include "engine/drawing/Drawable.h"

namespace Engine {

/// Draws text in the world, in its object's plane. The alignment selects the point of the text that lies at the
/// object's position. The font size is in local units.
class WorldLabel final : public Drawable, public Writing {
public:
    static void Describe(TypeBuilder<WorldLabel>& type);
    WorldLabel() { SetOverflow({.wraps = false, .cuts = false}); }

    Color GetColor() const { return color; }
    void SetColor(Color newColor);

    Bounds WorldBounds() const override;
    void Draw(Gpu::Pass& pass, const Camera& camera) override;
    void OnFilled() override { OnWritingChanged(); }

protected:
    void OnWritingChanged() override;

private:
    Vec2 Size() const;

    Color color;
    GraphicMesh mesh;
    bool meshIsOld = true;
    mutable Vec2 size;
    mutable bool sizeIsOld = true;
};

}  // namespace Engine
