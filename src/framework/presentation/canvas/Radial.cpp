/*
 * Replaces a mesh with a strip of quads fitted into the old bounds. MakeArc fills the two lists of
 * normalised points once, when no positions exist yet; EditMesh then scales them to the position
 * and texture ranges of the incoming mesh. Because the lists are kept, later changes to the arc's
 * settings don't reshape a strip that is already built.
 */
#include "presentation/canvas/Radial.h"

#include "presentation/canvas/MeshRange.h"

namespace Tolvar::SDK {

void Radial::Describe(TypeBuilder<Radial>& type) {
    type.Name("Radial")
        .Base<MeshEffect>()
        .Field("segments", &Radial::segments)
        .Field("extraSizeSegments", &Radial::extraSizeSegments)
        .Field("rectangleEdges", &Radial::rectangleEdges)
        .Field("angleStart", &Radial::angleStart)
        .Field("angle", &Radial::angle)
        .Field("offset", &Radial::offset)
        .Field("uvPower", &Radial::uvPower)
        .Field("normalize", &Radial::normalize)
        .Field("normalizedPos", &Radial::normalizedPos)
        .Field("normalizedUV", &Radial::normalizedUV);
}

Vec2 Radial::GetOffset(float radPos) const {
    // Fractions outside 0 to 1 continue past the ends of the arc, which MakeArc uses for the extra
    // segments.
    const float radians = (angleStart + angle * radPos) * DegreesToRadians;
    return {std::cos(radians), std::sin(radians)};
}

void Radial::MakeArc() {
    normalizedUV.clear();
    for (int i = -extraSizeSegments; i <= segments + extraSizeSegments; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(segments);
        Vec2 edge = GetOffset(share);
        // Dividing by the larger component pushes the direction out to the square: at 45 degrees,
        // (0.71, 0.71) becomes (1, 1).
        if (rectangleEdges) edge = edge / std::max(std::abs(edge.x), std::abs(edge.y));
        // The clamp holds u at 0 or 1 in the extra segments. With a power of 2, the middle of the
        // arc shows u = 0.25.
        const float u = std::pow(Clamp01(share), uvPower);
        for (const float height : {0.0f, 1.0f}) {
            normalizedPos.push_back((edge * Lerp(offset, 1, height) + Vec2{1, 1}) * 0.5f);
            normalizedUV.push_back({u, height});
        }
    }
    if (!normalize) return;
    const auto [left, right] = std::ranges::minmax(normalizedPos, {}, &Vec2::x);
    const auto [bottom, top] = std::ranges::minmax(normalizedPos, {}, &Vec2::y);
    const MeshRange x{left.x, right.x}, y{bottom.y, top.y};
    for (Vec2& place : normalizedPos) place = {x.ShareOf(place.x), y.ShareOf(place.y)};
}

void Radial::EditMesh(GraphicMesh& mesh) {
    // The test for segments also keeps MakeArc from dividing by zero.
    if (normalizedPos.empty() && segments > 0) MakeArc();
    // The ranges and the colour must be read before Clear empties the mesh.
    const MeshRange x = RangeOf(mesh, &PlaceX), y = RangeOf(mesh, &PlaceY);
    const MeshRange u = RangeOf(mesh, &PictureX), v = RangeOf(mesh, &PictureY);
    const Color8 color = mesh.vertices[mesh.indices.front()].color;
    mesh.Clear();
    for (size_t i = 0; i < std::min(normalizedPos.size(), normalizedUV.size()); ++i) {
        const Vec2 place = normalizedPos[i], uv = normalizedUV[i];
        mesh.vertices.push_back({{Lerp(x.low, x.high, place.x), Lerp(y.low, y.high, place.y), 0},
                                 color,
                                 {Lerp(u.low, u.high, uv.x), Lerp(v.low, v.high, uv.y)}});
        // Each odd vertex from 3 on completes a quad with the pair before it: vertex 3 adds the
        // triangles 1, 2, 3 and 2, 1, 0. Five segments without extras make 12 vertices and 30
        // indices.
        if (i % 2 == 0 || i == 1) continue;
        const auto last = static_cast<uint32_t>(i);
        mesh.indices.insert(mesh.indices.end(), {last - 2, last - 1, last, last - 1, last - 2, last - 3});
    }
}

}  // namespace Tolvar::SDK
