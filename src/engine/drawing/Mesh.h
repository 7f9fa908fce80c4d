#pragma once

#include "engine/assets/Asset.h"
#include "engine/gpu/Mesh.h"

namespace Engine {

/// A triangle mesh with one or more parts, which can have different materials. A file defines a single part by its
/// positions, texture coordinates and triangle indices.
class Mesh final : public Asset {
public:
    static void Describe(TypeBuilder<Mesh>& type);

    /// Replaces the whole mesh. Every three indices form a triangle.
    void Fill(std::vector<Gpu::MeshVertex> newVertices, std::vector<std::vector<uint32_t>> newParts);
    void Clear() { Fill({}, {}); }

    const std::vector<Gpu::MeshVertex>& Vertices() const { return vertices; }
    const std::vector<std::vector<uint32_t>>& Parts() const { return parts; }
    const Bounds& GetBounds() const { return bounds; }

    /// Returns the GPU copy, with the indices of all parts concatenated.
    const Gpu::Mesh& OnCard() const;

    void OnFilled() override;

private:
    std::vector<Gpu::MeshVertex> vertices;
    std::vector<std::vector<uint32_t>> parts;
    Bounds bounds;
    mutable Gpu::Mesh onCard;
    mutable bool cardIsOld = false;

    // As files hold it.
    std::vector<Vec3> corners;
    std::vector<Vec2> uvs;
    std::vector<uint32_t> triangles;
};

}  // namespace Engine
