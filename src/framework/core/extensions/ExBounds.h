#pragma once

#include "core/Core.h"
#include "engine/chance/Random.h"

namespace Tolvar::SDK::ExBounds {

/// A random place in the box, by default at the height of its centre.
inline Vec3 GetRandomPoint(const Bounds& box, bool keepsHeight = true) {
    return Random::Shared().InBox({box.center, {box.size.x, keepsHeight ? 0 : box.size.y, box.size.z}});
}

}  // namespace Tolvar::SDK::ExBounds
