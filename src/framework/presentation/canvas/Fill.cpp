/*
 * Surrounds an image with strips that extend its outermost pixels to the edges of a border
 * rectangle. OnUpdate watches the position and the border, and calls NoteChange when the strips no
 * longer fit; EditMesh adds them. The two share currentPos and borderArea, which describe the
 * state last handled.
 */
#include "presentation/canvas/Fill.h"

#include "core/extensions/ExSprites.h"
#include "engine/canvas/Canvas.h"

namespace Tolvar::SDK {

void Fill::Describe(TypeBuilder<Fill>& type) {
    type.Name("Fill")
        .Base<MeshEffect>()
        .Field("border", &Fill::border)
        .Field("ownerImage", &Fill::ownerImage)
        .Field("borders", &Fill::borders);
}

// Falls back to the rectangle of the surrounding canvas if no border is set.
Ref<Rect> Fill::Border() const {
    if (border) return border;
    const Ref<Canvas> canvas = Canvas::Around(GetObject());
    return canvas ? canvas->Find<Rect>() : nullptr;
}

void Fill::OnUpdate() {
    const Vec3 position = GetObject().Position(), way = position - currentPos;
    // The first test matters when borders is 0: an object at rest would otherwise pass the >=
    // tests in every frame.
    const bool hasMoved = way != Vec3{} && (std::abs(way.x) >= borders || std::abs(way.y) >= borders);
    const Ref<Rect> around = Border();
    if (!hasMoved && (!around || around->Area() == borderArea)) return;
    currentPos = position;
    if (around) borderArea = around->Area();
    NoteChange();
}

void Fill::EditMesh(GraphicMesh& mesh) {
    const Ref<Rect> around = Border();
    if (!ownerImage || !around) return;
    // Noted here as well, so that OnUpdate compares with what the mesh was built for, whatever
    // caused the rebuild.
    currentPos = GetObject().Position();
    borderArea = around->Area();

    const Rectangle own = Find<Rect>()->Area();
    const Vec3 place = around->GetObject().ToLocal().Point(currentPos);
    const float margin = 75 * borders;
    // Expresses the border relative to this object: a left edge at -400 with place.x 100 and
    // margin 50 becomes -550. The margin leaves slack for moves too short for OnUpdate to react
    // to.
    const Rectangle all{borderArea.position - Vec2{place.x + margin, place.y + margin},
                        borderArea.size + Vec2{margin, margin} * 2};
    const Ref<Sprite> sprite = ownerImage->GetSprite();
    // Half a pixel inside the picture, so that the strips repeat the outermost pixels exactly.
    const Rectangle uv = sprite ? ExSprites::UVs(sprite, {0.5f, 0.5f}) : Rectangle{};
    const Color8 color = ToColor8(ownerImage->GetColor());

    // Four edges each way cut the area into three by three cells, with the image in the middle.
    const float x[] = {all.Left(), own.Left(), own.Right(), all.Right()};
    const float y[] = {all.Bottom(), own.Bottom(), own.Top(), all.Top()};
    // The repeated outer values give the outer cells no extent in the texture, which stretches the
    // edge pixels across them.
    const float u[] = {uv.Left(), uv.Left(), uv.Right(), uv.Right()};
    const float v[] = {uv.Bottom(), uv.Bottom(), uv.Top(), uv.Top()};
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const Vec2 size{x[column + 1] - x[column], y[row + 1] - y[row]};
            // The image fills the centre itself. Where it reaches past the outer edge, the size is
            // zero or negative and no strip is needed.
            if ((row == 1 && column == 1) || size.x <= 0 || size.y <= 0) continue;
            mesh.AddQuad({{x[column], y[row]}, size},
                         {{u[column], v[row]}, {u[column + 1] - u[column], v[row + 1] - v[row]}}, color);
        }
    }
}

}  // namespace Tolvar::SDK
