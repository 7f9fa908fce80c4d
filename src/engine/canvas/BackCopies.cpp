/*
 * Appends shifted copies of a finished mesh in one colour, then moves the original's indices to
 * the end so that it is drawn over them.
 */
#include "engine/canvas/BackCopies.h"

#include <algorithm>

namespace Engine {

void BackCopies::Describe(TypeBuilder<BackCopies>& type) { type.Base<MeshEffect>().Field("color", &BackCopies::color); }

void BackCopies::SetColor(Color newColor) {
    if (color == newColor) return;
    color = newColor;
    NoteChange();
}

void BackCopies::AddCopies(GraphicMesh& mesh, std::span<const Vec2> shifts) const {
    // Both counts are taken before the mesh grows, so each shift copies the original and not
    // earlier copies.
    const size_t vertexCount = mesh.vertices.size(), indexCount = mesh.indices.size();
    mesh.vertices.reserve(vertexCount * (shifts.size() + 1));
    mesh.indices.reserve(indexCount * (shifts.size() + 1));
    for (const Vec2 shift : shifts) {
        const auto base = static_cast<uint32_t>(mesh.vertices.size());
        for (size_t i = 0; i < vertexCount; ++i) {
            Gpu::Vertex copy = mesh.vertices[i];
            copy.position += {shift.x, shift.y, 0};
            // The copy keeps the vertex's own fading: colour alpha 0.5 on a vertex alpha of 128
            // gives about 0.25.
            copy.color = ToColor8(color.WithAlpha(color.a * static_cast<float>(copy.color.a) / 255));
            mesh.vertices.push_back(copy);
        }
        // With 4 original vertices, index 2 becomes 6 in the first copy.
        for (size_t i = 0; i < indexCount; ++i) mesh.indices.push_back(base + mesh.indices[i]);
    }
    // Only the indices are reordered to draw the copies first; later effects rely on the vertex order.
    std::rotate(mesh.indices.begin(), mesh.indices.begin() + static_cast<std::ptrdiff_t>(indexCount),
                mesh.indices.end());
}

}  // namespace Engine
