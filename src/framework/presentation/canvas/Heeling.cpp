/*
 * Slants a mesh by moving each vertex in proportion to its other coordinate, with the factor
 * chosen by its side of the middle.
 */
#include "presentation/canvas/Heeling.h"

namespace Tolvar::SDK {

void Heeling::Describe(TypeBuilder<Heeling>& type) {
    type.Name("Heeling").Base<MeshEffect>().Field("heelX", &Heeling::heelX).Field("heelY", &Heeling::heelY);
}

void Heeling::EditMesh(GraphicMesh& mesh) {
    Vec3 sum;
    for (const uint32_t index : mesh.indices) sum += mesh.vertices[index].position;
    // The average runs over the indices, so a vertex counts once for each triangle corner that
    // uses it.
    const Vec3 middle = sum / static_cast<float>(mesh.indices.size());
    for (Gpu::Vertex& vertex : mesh.vertices) {
        Vec3& place = vertex.position;
        place.x += place.y * (place.x > middle.x ? heelX.x : -heelX.y);
        // This reads the x that the line above has already moved, so the order affects the result.
        place.y += place.x * (place.y > middle.y ? heelY.x : -heelY.y);
    }
}

}  // namespace Tolvar::SDK
