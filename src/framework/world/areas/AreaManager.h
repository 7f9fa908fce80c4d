#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// TODO(land): Placeholder for a part of the town that the player unlocks as a whole.
class Area : public Component {};

/// TODO(land): Placeholder for the registry of areas; the lists are always empty.
class AreaManager {
public:
    static std::vector<Ref<Area>> Areas() { return {}; }
    static std::vector<Ref<Area>> AreasUnlocked() { return {}; }
    /// TODO(land): Placeholder; always returns the origin. It should return a visible point inside the area.
    static Vec3 GetVisiblePoint(const Area&) { return {}; }
};

}  // namespace Tolvar::SDK
