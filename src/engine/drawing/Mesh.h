#pragma once

#include "engine/assets/Asset.h"
#include "engine/gpu/Mesh.h"

namespace Engine {

/// Triangles that objects share or build at run time, in one or several parts that may be painted differently. A file
/// gives one part: its corners, their places in the texture, and three corners for each triangle.
class Mesh final : public Asset {
public:
    static void Describe(TypeBuilder<Mesh>& type);

    /// Replaces all there was. Every three indices are a triangle.
    void Fill(std::vector<Gpu::MeshVertex> newVertices, std::vector<std::vector<uint32_t>> newParts);
    void Clear() { Fill({}, {}); }

    const std::vector<Gpu::MeshVertex>& Vertices() const { return vertices; }
    const std::vector<std::vector<uint32_t>>& Parts() const { return parts; }
    const Bounds& GetBounds() const { return bounds; }

    /// On the graphics card: the indices of all parts in a row.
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
