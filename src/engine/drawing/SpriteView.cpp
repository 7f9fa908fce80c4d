/*
 * Draws a sprite as one quad or, if it has a border and a size was set, as a grid of nine.
 * WorldBounds and Draw both go through Place, so pivot and mirroring affect them alike; the bounds
 * also cover the trimmed edges. The setters that can change the bounds call SortAnew.
 */
#include "engine/drawing/SpriteView.h"

#include "engine/gpu/Mesh.h"

namespace Engine {

void SpriteView::Describe(TypeBuilder<SpriteView>& type) {
    type.Name("SpriteView")
        .Base<Drawable>()
        .Field("sprite", &SpriteView::sprite)
        .Field("color", &SpriteView::color)
        .Field("size", &SpriteView::size)
        .Field("mirroredX", &SpriteView::mirroredX)
        .Field("mirroredY", &SpriteView::mirroredY);
}

void SpriteView::SetSprite(Ref<Sprite> newSprite) {
    if (sprite == newSprite) return;
    sprite = newSprite;
    SortAnew();
}

Vec2 SpriteView::Size() const { return size == Vec2{} && sprite ? sprite->SizeInUnits() : size; }

void SpriteView::SetSize(Vec2 newSize) {
    size = newSize;
    SortAnew();
}

void SpriteView::SetMirrored(bool x, bool y) {
    mirroredX = x;
    mirroredY = y;
    SortAnew();
}

// From the lower left of the picture to the space of the object.
Vec2 SpriteView::Place(Vec2 inPicture) const {
    // Needs a sprite, which both callers check first. With a width of 4 and a pivot of 0.25 the
    // picture runs from -1 to 3, mirrored from 1 to -3.
    const Vec2 place = inPicture - sprite->Pivot() * Size();
    return {mirroredX ? -place.x : place.x, mirroredY ? -place.y : place.y};
}

Bounds SpriteView::WorldBounds() const {
    if (!sprite) return {GetObject().Position(), {}};
    const Vec2 from = Place({}), to = Place(Size()), middle = (from + to) * 0.5f, extent = to - from;
    // Mirroring swaps the two ends, so an extent can be negative: -4 becomes 4.
    return Bounds{{middle.x, middle.y, 0}, {std::abs(extent.x), std::abs(extent.y), 0}}.Through(GetObject().ToWorld());
}

void SpriteView::Draw(Gpu::Pass& pass, const Camera&) {
    const Ref<Texture> texture = sprite ? sprite->Picture() : nullptr;
    if (!texture) return;
    const Matrix4& world = GetObject().ToWorld();
    const Color8 tint = ToColor8(color);
    const std::array<Sprite::Cut, 4> cuts = sprite->Cuts(Size(), 1 / sprite->PixelsPerUnit());
    // Without a border a single quad is enough.
    const bool isSliced = size != Vec2{} && sprite->Border() != SpriteBorder{};
    const size_t step = isSliced ? 1 : 3, lines = isSliced ? 4 : 2;
    Gpu::Vertex vertices[16];
    uint32_t indices[54];
    size_t vertexCount = 0, indexCount = 0;
    for (size_t row = 0; row < 4; row += step) {
        for (size_t column = 0; column < 4; column += step) {
            const Vec2 place = Place({cuts[column].place.x, cuts[row].place.y});
            if (row > 0 && column > 0) {
                // Vertices are stored row by row, so the one below lies `lines` earlier. With 4
                // lines, vertex 5 completes the quad of 0, 1, 5 and 4.
                const auto corner = static_cast<uint32_t>(vertexCount), below = corner - static_cast<uint32_t>(lines);
                for (const uint32_t index : {below - 1, below, corner, below - 1, corner, corner - 1}) {
                    indices[indexCount++] = index;
                }
            }
            vertices[vertexCount++] = {world.Point({place.x, place.y, 0}), tint, {cuts[column].uv.x, cuts[row].uv.y}};
        }
    }
    pass.Draw(Paint(&texture->Picture()), {vertices, vertexCount}, {indices, indexCount});
}

}  // namespace Engine
