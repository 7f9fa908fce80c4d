#pragma once

#include <vector>

#include "engine/gpu/Mesh.h"

namespace Engine {

/// The triangles of one graphic, in the space of its object. Its memory is used again from one change to the next.
struct GraphicMesh {
    std::vector<Gpu::Vertex> vertices;
    std::vector<uint32_t> indices;  // every three are a triangle

    void Clear();
    /// From the lower left counter-clockwise.
    void AddQuad(const Rectangle& place, const Rectangle& uv, Color8 color);
    /// Two triangles over the four vertices that are added next.
    void AddQuadIndices();
    /// The least rectangle around it all.
    Rectangle Extent() const;
    /// Cuts off what lies on the other side of a line than the direction points to.
    void Cut(Vec2 pointOnLine, Vec2 inside);
    void Append(const GraphicMesh& other);
};

}  // namespace Engine
