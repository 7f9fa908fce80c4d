#pragma once

#include <algorithm>

#include "core/Core.h"
#include "engine/canvas/GraphicMesh.h"

namespace Tolvar::SDK {

/// The minimum and maximum of some vertex attribute over a mesh.
struct MeshRange {
    float low, high;

    float Size() const { return high - low; }
    /// 0 at the low end, 1 at the high one.
    float ShareOf(float value) const { return Size() > 0 ? (value - low) / Size() : 0; }
};

template<class F>
MeshRange RangeOf(const GraphicMesh& mesh, F measure) {
    const float first = measure(mesh.vertices[mesh.indices.front()]);
    MeshRange range{first, first};
    for (const uint32_t index : mesh.indices) {
        const float value = measure(mesh.vertices[index]);
        range = {std::min(range.low, value), std::max(range.high, value)};
    }
    return range;
}

inline float PlaceX(const Gpu::Vertex& vertex) { return vertex.position.x; }
inline float PlaceY(const Gpu::Vertex& vertex) { return vertex.position.y; }
inline float PictureX(const Gpu::Vertex& vertex) { return vertex.uv.x; }
inline float PictureY(const Gpu::Vertex& vertex) { return vertex.uv.y; }

}  // namespace Tolvar::SDK
