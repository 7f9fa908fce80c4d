/*
 * Places points in box shapes and finds the overlap of boxes. Random points are drawn in the
 * shape's own space and then transformed, so rotation and scale count there, whereas GetPoint
 * merely adds the centre to the object's position.
 */
#include "core/extensions/ExCollider.h"

#include <algorithm>

#include "core/extensions/ExBounds.h"
#include "engine/physics/Shape.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

Vec3 ExCollider::GetPoint(const BoxShape& box, bool local) {
    return (local ? box.GetObject().LocalPosition() : box.GetObject().Position()) + box.Center();
}

Vec3 ExCollider::GetRandomPoint(const Ref<BoxShape>& box, bool yAsZero, bool local, const SceneObject* target) {
    if (!box) return {};
    const Vec3 point = ExBounds::GetRandomPoint({box->Center(), box->Size()}, yAsZero);
    if (local && target == nullptr) return point;
    // The world is the common space through which a point gets from the box to the target.
    const Vec3 inWorld = box->GetObject().ToWorld().Point(point);
    return local ? target->ToLocal().Point(inWorld) : inWorld;
}

std::optional<Bounds> ExCollider::GetIntersect(const Bounds& a, const Bounds& b) {
    Bounds common;
    // Each axis is cut separately: 0 to 4 and 3 to 9 share 3 to 4, giving centre 3.5 and size 1. A
    // gap on one axis rules out an overlap.
    for (float Vec3::* const axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        const float low = std::max(a.Minimum().*axis, b.Minimum().*axis);
        const float high = std::min(a.Maximum().*axis, b.Maximum().*axis);
        if (high < low) return std::nullopt;
        common.center.*axis = (low + high) / 2;
        common.size.*axis = high - low;
    }
    return common;
}

std::optional<Bounds> ExCollider::GetIntersect(const BoxShape& a, const BoxShape& b) {
    return GetIntersect(Bounds{GetPoint(a), a.Size()}, Bounds{GetPoint(b), b.Size()});
}

}  // namespace Tolvar::SDK
