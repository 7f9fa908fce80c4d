/*
 * Recolours a mesh by the place of each vertex along one axis; both effects pass their colours to
 * Paint, which overwrites the earlier vertex colours, alpha included.
 */
#include "presentation/canvas/Gradient.h"

#include "presentation/canvas/MeshRange.h"

namespace Tolvar::SDK {

namespace {

void Paint(GraphicMesh& mesh, float (*measure)(const Gpu::Vertex&), Color low, Color high, float offset = 0) {
    const Color8 from = ToColor8(low), to = ToColor8(high);
    const auto mix = [](uint8_t a, uint8_t b, float share) {
        return static_cast<uint8_t>(Lerp(static_cast<float>(a), static_cast<float>(b), share));
    };
    const MeshRange range = RangeOf(mesh, measure);
    for (Gpu::Vertex& vertex : mesh.vertices) {
        // The offset is taken off before clamping: with 0.25, a vertex at 0.75 of the extent gets
        // a share of 0.5, and the lowest quarter has the plain low colour. A mesh with no extent
        // along the axis starts from share 0.
        const float share = Clamp01(range.ShareOf(measure(vertex)) - offset);
        vertex.color = {mix(from.r, to.r, share), mix(from.g, to.g, share), mix(from.b, to.b, share),
                        mix(from.a, to.a, share)};
    }
}

}  // namespace

void Gradient::Describe(TypeBuilder<Gradient>& type) {
    type.Name("Gradient")
        .Base<MeshEffect>()
        .Field("topColor", &Gradient::topColor)
        .Field("bottomColor", &Gradient::bottomColor);
}

void Gradient::EditMesh(GraphicMesh& mesh) { Paint(mesh, &PlaceY, bottomColor, topColor); }

void Gradient2::Describe(TypeBuilder<Gradient2>& type) {
    type.Name("Gradient2")
        .Base<MeshEffect>()
        .Field("gradientType", &Gradient2::gradientType)
        .Field("offset", &Gradient2::offset)
        .Field("startColor", &Gradient2::startColor)
        .Field("endColor", &Gradient2::endColor);
}

void Gradient2::EditMesh(GraphicMesh& mesh) {
    // The end colour goes to the low end, left or bottom, so the start colour lies at the right or
    // top.
    Paint(mesh, gradientType == Type::Horizontal ? &PlaceX : &PlaceY, endColor, startColor, offset);
}

}  // namespace Tolvar::SDK
