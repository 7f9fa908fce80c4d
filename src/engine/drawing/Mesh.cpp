/*
 * Keeps a mesh in memory and copies it to the GPU only when it is needed after a change. OnFilled
 * checks the arrays of a file and passes them to Fill, which just marks the GPU copy as old;
 * OnCard then renews it.
 */
#include "engine/drawing/Mesh.h"

#include "engine/assets/Assets.h"
#include "engine/drawing/Sortable.h"
#include "engine/types/Type.h"

namespace Engine {

void Mesh::Describe(TypeBuilder<Mesh>& type) {
    type.Name("Mesh")
        .Base<Asset>()
        .Field("corners", &Mesh::corners)
        .Field("uvs", &Mesh::uvs)
        .Field("triangles", &Mesh::triangles);
}

void Mesh::OnFilled() {
    if (corners.empty()) return;
    // All indices are checked before Fill, so a bad one leaves the previous mesh as it was. With 3
    // corners, 0 to 2 are valid.
    for (const uint32_t corner : triangles) {
        if (corner >= corners.size())
            return Assets::Report(fmt::format("{}: a triangle has corner {} of {}", AssetId(), corner, corners.size()));
    }
    std::vector<Gpu::MeshVertex> filled(corners.size());
    for (size_t i = 0; i < corners.size(); ++i) {
        filled[i].position = corners[i];
        if (i < uvs.size()) filled[i].uv = uvs[i];
    }
    Fill(std::move(filled), {triangles});
}

void Mesh::Fill(std::vector<Gpu::MeshVertex> newVertices, std::vector<std::vector<uint32_t>> newParts) {
    vertices = std::move(newVertices);
    parts = std::move(newParts);
    // Starts at the first vertex, not the origin: corners from x 5 to 7 must not give a box from 0
    // to 7.
    bounds = {vertices.empty() ? Vec3{} : vertices.front().position, {}};
    for (const Gpu::MeshVertex& vertex : vertices) bounds = bounds.Including(vertex.position);
    cardIsOld = true;
    Sortable::SortAnew();
}

const Gpu::Mesh& Mesh::OnCard() const {
    if (cardIsOld) {
        cardIsOld = false;
        std::vector<uint32_t> indices;
        for (const std::vector<uint32_t>& part : parts) indices.insert(indices.end(), part.begin(), part.end());
        onCard.Fill(vertices, indices);
    }
    return onCard;
}

}  // namespace Engine
