/*
 * Answers ray and box queries by walking the living shapes of the three concrete types, so the
 * cost of a query grows with their number. Visit filters by layer and enabled state, and the
 * queries then test what is left.
 */
#include "engine/physics/Physics.h"

#include <algorithm>

namespace Engine {

namespace {

template<class F>
void Visit(uint32_t layerMask, F&& visit) {
    for (const Type* type : {&Type::Of<BoxShape>(), &Type::Of<SphereShape>(), &Type::Of<CapsuleShape>()}) {
        for (Component* component : type->Living()) {
            // Bit n of the mask admits layer n: a mask of 4 admits layer 2 alone.
            if (layerMask >> component->GetObject().Layer() & 1 && component->IsActiveAndEnabled()) {
                visit(static_cast<Shape&>(*component));
            }
        }
    }
}

// A cheap test that rejects most shapes.
bool PassesBy(const Ray& ray, const Bounds& box) {
    const Vec3 away = box.center - ray.origin;
    // With a unit direction, the cross product is as long as the centre's distance from the ray's
    // line. It is compared with half the box's diagonal, both squared: 12 / 4 = 3 for a 2 by 2 by
    // 2 box.
    return Cross(away, ray.direction).SquaredLength() > box.size.SquaredLength() / 4;
}

}  // namespace

std::vector<RayHit> Physics::RaycastAll(const Ray& ray, uint32_t layerMask, float reach) {
    // PassesBy needs unit length, and it makes the distances from Meet comparable with `reach`.
    const Ray unit{ray.origin, ray.direction.Normalized()};
    std::vector<RayHit> hits;
    Visit(layerMask, [&](Shape& shape) {
        if (PassesBy(unit, shape.WorldBounds())) return;
        const std::optional<float> distance = shape.Meet(unit);
        if (distance && *distance <= reach) hits.push_back({&shape, unit.At(*distance), *distance});
    });
    std::ranges::sort(hits, {}, &RayHit::distance);
    return hits;
}

std::optional<RayHit> Physics::Raycast(const Ray& ray, uint32_t layerMask, float reach) {
    const std::vector<RayHit> hits = RaycastAll(ray, layerMask, reach);
    return hits.empty() ? std::nullopt : std::optional(hits.front());
}

std::vector<Shape*> Physics::Touching(const Bounds& box, uint32_t layerMask) {
    std::vector<Shape*> touching;
    Visit(layerMask, [&](Shape& shape) {
        if (shape.WorldBounds().Overlaps(box)) touching.push_back(&shape);
    });
    return touching;
}

}  // namespace Engine
