/*
 * Turns texture coordinates about the middle of the range that the mesh uses.
 */
#include "presentation/canvas/RotateUV.h"

#include "presentation/canvas/MeshRange.h"

namespace Tolvar::SDK {

void RotateUV::Describe(TypeBuilder<RotateUV>& type) {
    type.Name("RotateUV").Base<MeshEffect>().Field("angle", &RotateUV::angle);
}

void RotateUV::EditMesh(GraphicMesh& mesh) {
    const MeshRange u = RangeOf(mesh, &PictureX), v = RangeOf(mesh, &PictureY);
    const Vec2 radius = Vec2{u.Size(), v.Size()} * 0.5f, middle = Vec2{u.low, v.low} + radius;
    for (Gpu::Vertex& vertex : mesh.vertices) {
        const Vec2 way = vertex.uv - middle;
        const float turned = std::atan2(way.y, way.x) + angle * DegreesToRadians;
        // Only the direction from the middle is kept, not the distance, so the picture changes
        // even at angle 0: in a range of 0 to 1, the corner (1, 1) moves to about (0.85, 0.85).
        vertex.uv = middle + radius * Vec2{std::cos(turned), std::sin(turned)};
    }
}

}  // namespace Tolvar::SDK
