/*
 * Trims an image's mesh with four diagonal cuts, one for each corner. Measure finds how far the
 * visible pixels reach along each diagonal and stores the cuts as edges, which EditMesh applies
 * each time it is given a mesh. TightImage only makes sure that the image's object has a
 * SpriteOutline.
 */
#include "gui/controls/TightImage.h"

#include <array>
#include <limits>

#include "engine/canvas/Image.h"
#include "engine/gpu/Pixels.h"
#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

namespace {

// Half a pixel on each axis reaches a pixel's corner, and filtering spreads its colour by another half.
constexpr float OutlineMargin = 2;

void SwapPositionsWithUvs(GraphicMesh& mesh) {
    for (Gpu::Vertex& vertex : mesh.vertices) {
        std::swap(vertex.position.x, vertex.uv.x);
        std::swap(vertex.position.y, vertex.uv.y);
    }
}

}  // namespace

void SpriteOutline::Measure(const Gpu::Pixels& pixels, const Rectangle& source) {
    constexpr float Nowhere = -std::numeric_limits<float>::infinity();
    const std::array<Vec2, 4> diagonals{Vec2(1, 1), Vec2(-1, 1), Vec2(-1, -1), Vec2(1, -1)};
    std::array<float, 4> reach{Nowhere, Nowhere, Nowhere, Nowhere};
    for (int y = RoundToInt(source.Bottom()); y < RoundToInt(source.Top()); ++y) {
        for (int x = RoundToInt(source.Left()); x < RoundToInt(source.Right()); ++x) {
            if (pixels.At(x, y).a == 0) continue;
            const Vec2 center(static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f);
            // The dot product grows towards the corner, so the largest one belongs to the
            // outermost visible pixel.
            for (size_t i = 0; i < reach.size(); ++i) reach[i] = std::max(reach[i], Dot(center, diagonals[i]));
        }
    }
    edges.clear();
    const Vec2 size(static_cast<float>(pixels.width), static_cast<float>(pixels.height));
    // The first visible pixel sets all four values, so the loop adds either four edges or none.
    for (size_t i = 0; i < reach.size() && reach[i] != Nowhere; ++i) {
        // Halved because a diagonal's squared length is 2: a reach of 1 plus the margin of 2 gives
        // the point (1.5, 1.5), whose dot product with (1, 1) is 3 again.
        const Vec2 point = diagonals[i] * ((reach[i] + OutlineMargin) / 2);
        // Dividing the point by the size and multiplying the direction by it keeps the same side
        // of the line in texture coordinates.
        edges.push_back({{point.x / size.x, point.y / size.y}, -diagonals[i] * size});
    }
}

// Cutting in texture coordinates also works for sliced and filled images, and for the copies that a shadow has added.
void SpriteOutline::EditMesh(GraphicMesh& mesh) {
    const Ref<Image> image = Find<Image>();
    const Ref<Sprite> sprite = image ? image->GetSprite() : nullptr;
    // A null sprite is remembered too, and clears the old edges.
    if (sprite != measured) {
        measured = sprite;
        edges.clear();
        if (sprite && sprite->Picture()) Measure(sprite->Picture()->Picture().Read(), sprite->Source());
    }
    // Cut works on positions, so the texture coordinates take their place until the second swap.
    SwapPositionsWithUvs(mesh);
    for (const Edge& edge : edges) mesh.Cut(edge.point, edge.inside);
    SwapPositionsWithUvs(mesh);
}

void TightImage::Describe(TypeBuilder<TightImage>& type) {
    type.Base<Component>().Field("spriteHolder", &TightImage::spriteHolder);
}

void TightImage::OnEnable() {
    if (spriteHolder) spriteHolder->GetObject().FindOrAdd<SpriteOutline>();
}

}  // namespace Tolvar::SDK
