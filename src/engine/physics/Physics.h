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

/// What a ray meets, with all objects where they are now. Only shapes that are on count, triggers too.
class Physics {
public:
    static constexpr uint32_t AllLayers = ~0u;
    static constexpr float AnyDistance = std::numeric_limits<float>::infinity();

    /// The nearest; none when nothing is met. The mask has one bit for each layer of scene objects.
    static std::optional<RayHit> Raycast(const Ray& ray, uint32_t layerMask = AllLayers, float reach = AnyDistance);
    /// By distance.
    static std::vector<RayHit> RaycastAll(const Ray& ray, uint32_t layerMask = AllLayers, float reach = AnyDistance);
    /// Those whose upright box touches a box.
    static std::vector<Shape*> Touching(const Bounds& box, uint32_t layerMask = AllLayers);
};

}  // namespace Engine
