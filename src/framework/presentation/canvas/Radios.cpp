#include "presentation/canvas/Radios.h"

#include "presentation/canvas/MeshRange.h"

namespace Tolvar::SDK {

void Radios::Describe(TypeBuilder<Radios>& type) {
    type.Name("Radios").Base<MeshEffect>().Field("radios", &Radios::radios).Field("addX", &Radios::addX);
}

void Radios::EditMesh(GraphicMesh& mesh) {
    const float end = RangeOf(mesh, &PlaceX).high;
    if (end == 0) return;  // the wave's length is measured from the object's place to the right end
    for (Gpu::Vertex& vertex : mesh.vertices) {
        vertex.position.y += radios * std::sin(addX + 2 * (end - vertex.position.x) / end);
    }
}

}  // namespace Tolvar::SDK
