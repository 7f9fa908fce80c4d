#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/gpu/Handle.h"
#include "engine/math/Math.h"

namespace Engine::Gpu {

struct Vertex {
    Vec3 position = {};
    Color8 color = {};
    Vec2 uv = {};
    float picture = 0;  // which texture of the draw call is sampled; set by Pass
};

struct MeshVertex {
    Vec3 position = {};
    Color8 color = {};
    Vec2 uv = {};
    Vec3 normal = {}, tangent = {};
};

/// Triangles stored on the GPU, for shapes that rarely change and need not be uploaded for every draw.
class Mesh {
public:
    void Fill(std::span<const Vertex> vertices, std::span<const uint32_t> indices);
    void Fill(std::span<const MeshVertex> vertices, std::span<const uint32_t> indices);
    /// Keeps the triangles in memory and uploads them when they are first drawn.
    void FillWhenDrawn(std::span<const Vertex> vertices, std::span<const uint32_t> indices);

    int IndexCount() const { return indexCount; }
    /// Binds the mesh for drawing. Returns false if there is no GPU context.
    bool Use() const;

private:
    void Upload(const void* vertices, size_t count, size_t stride, std::span<const uint32_t> indices) const;

    int indexCount = 0;
    mutable Handle layout, vertexBuffer, indexBuffer;
    mutable std::vector<Vertex> waitingVertices;  // not uploaded yet
    mutable std::vector<uint32_t> waitingIndices;
};

}  // namespace Engine::Gpu
