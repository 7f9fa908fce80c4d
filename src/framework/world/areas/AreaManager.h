#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// A part of the town that the player opens as a whole.
class Area : public Component {};

/// Knows all areas. So far the town is one piece and has none.
class AreaManager {
public:
    static std::vector<Ref<Area>> Areas() { return {}; }
    static std::vector<Ref<Area>> AreasUnlocked() { return {}; }
    /// Somewhere in it where one can be seen.
    static Vec3 GetVisiblePoint(const Area&) { return {}; }
};

}  // namespace Tolvar::SDK
