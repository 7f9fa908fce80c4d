#include "engine/drawing/Mesh.h"

#include "engine/drawing/Sortable.h"
#include "engine/types/Type.h"

namespace Engine {

void Mesh::Describe(TypeBuilder<Mesh>& type) { type.Name("Mesh").Base<Asset>(); }

void Mesh::Fill(std::vector<Gpu::MeshVertex> newVertices, std::vector<std::vector<uint32_t>> newParts) {
    vertices = std::move(newVertices);
    parts = std::move(newParts);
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
