#pragma once

#include <limits>
#include <optional>
#include <vector>

#include "engine/physics/Shape.h"

namespace Engine {

struct RayHit {
    Ref<Shape> shape;
    Vec3 point;
    float distance = 0;
};

/// Ray and box queries against the current positions of all enabled shapes, including triggers.
class Physics {
public:
    static constexpr uint32_t AllLayers = ~0u;
    static constexpr float AnyDistance = std::numeric_limits<float>::infinity();

    /// Returns the nearest hit, if any. The mask has one bit for each layer of scene objects.
    static std::optional<RayHit> Raycast(const Ray& ray, uint32_t layerMask = AllLayers, float reach = AnyDistance);
    /// Returns all hits, sorted by distance.
    static std::vector<RayHit> RaycastAll(const Ray& ray, uint32_t layerMask = AllLayers, float reach = AnyDistance);
    /// Returns the shapes whose axis-aligned bounds overlap `box`.
    static std::vector<Shape*> Touching(const Bounds& box, uint32_t layerMask = AllLayers);
};

}  // namespace Engine
