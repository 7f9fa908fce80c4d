#pragma once

#include <concepts>
#include <optional>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/objects/Ref.h"

namespace Engine {
class BoxShape;
class SceneObject;
}  // namespace Engine

namespace Tolvar::SDK::ExCollider {

/// Returns whether a place lies in the box as seen from above, edges included.
inline bool IsInside(Vec3 point, const Bounds& box) { return box.Contains({point.x, box.center.y, point.z}); }

/// Returns whether `inner` lies within `outer` as seen from above. It is a template so that braces mean a point.
template<std::same_as<Bounds> Box>
bool IsInside(const Box& inner, const Bounds& outer) {
    return IsInside(inner.Minimum(), outer) && IsInside(inner.Maximum(), outer);
}

/// Returns the box's centre in the world, or in its parent's space if `local` is set, ignoring rotation and scale.
Vec3 GetPoint(const BoxShape& box, bool local = false);
/// Returns a random point in the box, by default at the height of its centre, or zero without a box. With `local`, the
/// point is in the space of `target`, by default the box's own.
Vec3 GetRandomPoint(const Ref<BoxShape>& box, bool yAsZero = true, bool local = false,
                    const SceneObject* target = nullptr);

/// These return the common box, which is flat if the two only touch. Shapes count as unrotated and unscaled.
std::optional<Bounds> GetIntersect(const Bounds& a, const Bounds& b);
std::optional<Bounds> GetIntersect(const BoxShape& a, const BoxShape& b);
inline bool GetIntersectFact(const BoxShape& a, const BoxShape& b) { return GetIntersect(a, b).has_value(); }

}  // namespace Tolvar::SDK::ExCollider
