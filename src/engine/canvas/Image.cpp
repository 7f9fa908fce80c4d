/*
 * Turns a sprite or a plain colour into quads and then trims them to the fill amount. Build
 * remembers the texture it used in `builtWith`, which Picture hands out for drawing and HasAged
 * compares with the sprite's current one. That way a mesh built before its texture arrived is
 * recognized as old. The setters mark the mesh, and only a sprite of a different size also marks
 * the layout.
 */
#include "engine/canvas/Image.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Layout.h"

namespace Engine {

void Image::Describe(TypeBuilder<Image>& type) {
    type.Name("Image")
        .Base<Graphic>()
        .Field("sprite", &Image::sprite)
        .Field("keepsShape", &Image::keepsShape)
        .Field("fill", &Image::fill)
        .Field("fillAmount", &Image::fillAmount)
        .Field("fillStart", &Image::fillStart);
}

void Image::SetSprite(Ref<Sprite> newSprite) {
    if (sprite == newSprite) return;
    // The old size must be read before the sprite is replaced. If both sizes are equal, the
    // surrounding layout can stay as it is.
    const Vec2 oldSize = sprite ? sprite->SizeInUnits() : Vec2{};
    sprite = newSprite;
    MarkMesh();
    if (oldSize != (sprite ? sprite->SizeInUnits() : Vec2{})) Layout::Mark(GetObject());
}

void Image::SetKeepsShape(bool keeps) {
    keepsShape = keeps;
    MarkMesh();
}

void Image::SetFillAmount(float amount) {
    if (fillAmount == amount) return;
    fillAmount = amount;
    MarkMesh();
}

void Image::SetFill(Fill newFill, float startDegrees) {
    fill = newFill;
    fillStart = startDegrees;
    MarkMesh();
}

LayoutWish Image::Wish(Axis axis) const {
    return {0, sprite ? sprite->SizeInUnits().*Along(axis) * Canvas::UnitsPerSpriteUnit : 0, 0};
}

const Gpu::Texture& Image::Picture() const {
    static const Gpu::Texture Nothing;
    // An id of 0 means that no sprite is set, which is different from a sprite whose texture isn't
    // there yet. The first shows a plain colour, the second nothing.
    if (sprite.Id() == 0) return Gpu::Texture::White();
    return builtWith ? builtWith->Picture() : Nothing;
}

// A sprite's atlas may arrive long after the sprite.
bool Image::HasAged(float, float) { return builtWith != (sprite ? sprite->Picture() : nullptr); }

void Image::Build(GraphicMesh& mesh, const Rectangle& area) {
    builtWith = sprite ? sprite->Picture() : nullptr;
    Rectangle shown = area;
    if (builtWith && keepsShape) {
        const Vec2 shape = sprite->Size();
        // The smaller ratio makes the whole sprite fit: 200 x 100 in an area of 100 x 100 is
        // scaled by 0.5 to 100 x 50 and then centred.
        const Vec2 size = shape * std::min(area.size.x / shape.x, area.size.y / shape.y);
        shown = {area.Center() - size * 0.5f, size};
    }
    if (builtWith) {
        AddSprite(mesh, shown);
    } else if (sprite.Id() == 0) {
        mesh.AddQuad(shown, {{0, 0}, {1, 1}}, ToColor8(GetColor()));
    }
    if (fill != Fill::Whole && fillAmount < 1) CutToFill(mesh, shown);
}

void Image::AddSprite(GraphicMesh& mesh, const Rectangle& area) const {
    // The places are relative to the area's corner. Each pair of cuts that are `step` apart bounds
    // one slice, so a step of 3 spans from the first cut to the fourth at once.
    const auto cuts = sprite->Cuts(area.size, Canvas::UnitsPerSpriteUnit / sprite->PixelsPerUnit());
    // Without a border a single quad is enough.
    const size_t step = sprite->Border() == SpriteBorder{} ? 3 : 1;
    for (size_t row = step; row < cuts.size(); row += step) {
        for (size_t column = step; column < cuts.size(); column += step) {
            const Vec2 from{cuts[column - step].place.x, cuts[row - step].place.y};
            const Vec2 uvFrom{cuts[column - step].uv.x, cuts[row - step].uv.y};
            const Vec2 size = Vec2{cuts[column].place.x, cuts[row].place.y} - from;
            // A border that is zero on one side yields slices without any extent.
            if (size.x <= 0 || size.y <= 0) continue;
            mesh.AddQuad({area.position + from, size}, {uvFrom, Vec2{cuts[column].uv.x, cuts[row].uv.y} - uvFrom},
                         ToColor8(GetColor()));
        }
    }
}

void Image::CutToFill(GraphicMesh& mesh, const Rectangle& area) const {
    const float amount = Clamp01(fillAmount);
    // At 0.25 of a width of 200, `end` lies at 50 and `mirrored` at 150, so ToRight keeps the left
    // 50 units and ToLeft the right 50.
    const Vec2 end = area.position + area.size * amount, mirrored = area.position + area.size * (1 - amount);
    // Cut keeps corners that lie exactly on the line, so an empty fill would otherwise leave flat
    // triangles behind.
    if (amount == 0) return mesh.Clear();
    if (fill == Fill::ToRight) return mesh.Cut(end, {-1, 0});
    if (fill == Fill::ToLeft) return mesh.Cut(mirrored, {1, 0});
    if (fill == Fill::Up) return mesh.Cut(end, {0, -1});
    if (fill == Fill::Down) return mesh.Cut(mirrored, {0, 1});

    // Angles run clockwise from the top: 0 is up and 90 is right.
    const auto direction = [](float degrees) {
        return Vec2{std::sin(degrees * DegreesToRadians), std::cos(degrees * DegreesToRadians)};
    };
    // A counterclockwise fill is the clockwise one that ends at `fillStart`. A quarter from 0
    // therefore covers -90 to 0.
    const float sweep = amount * 360, start = fill == Fill::Clockwise ? fillStart : fillStart - sweep;
    // Both vectors point into the sector, at right angles to its edges. For a clockwise quarter
    // from 0 they are right and up, which keeps the upper right.
    const Vec2 afterStart = direction(start + 90), beforeEnd = direction(start + sweep - 90), middle = area.Center();
    if (amount <= 0.5f) {
        mesh.Cut(middle, afterStart);
        mesh.Cut(middle, beforeEnd);
        return;
    }
    // A fill above 50 % is one whole half plus a part of the other.
    GraphicMesh rest = mesh;
    // Two cuts in a row keep only what lies inside both, which is never more than half a turn.
    // `rest` therefore takes the part beyond the first half: for 75 % from 0, the lower left
    // quarter. It must be copied before `mesh` is cut.
    rest.Cut(middle, -afterStart);
    rest.Cut(middle, beforeEnd);
    mesh.Cut(middle, afterStart);
    mesh.Append(rest);
}

}  // namespace Engine
