#pragma once

#include <vector>

#include "engine/gpu/Mesh.h"

namespace Engine {

/// The triangles of one graphic in local space. The buffers are reused between builds.
struct GraphicMesh {
    std::vector<Gpu::Vertex> vertices;
    std::vector<uint32_t> indices;  // every three are a triangle

    void Clear();
    /// Adds a quad; its vertices run counter-clockwise from the lower left.
    void AddQuad(const Rectangle& place, const Rectangle& uv, Color8 color);
    /// Two triangles over the four vertices that are added next.
    void AddQuadIndices();
    /// Returns the bounding rectangle of the mesh.
    Rectangle Extent() const;
    /// Clips the mesh at a line, keeping the side that `inside` points to.
    void Cut(Vec2 pointOnLine, Vec2 inside);
    void Append(const GraphicMesh& other);
};

}  // namespace Engine
