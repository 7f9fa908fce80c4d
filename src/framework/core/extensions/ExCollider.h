#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Tolvar::SDK::ExCollider {

/// Returns whether a place lies in the box as seen from above, edges included.
inline bool IsInside(Vec3 point, const Bounds& box) { return box.Contains({point.x, box.center.y, point.z}); }

}  // namespace Tolvar::SDK::ExCollider
