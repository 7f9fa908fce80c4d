#pragma once

#include <string_view>

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Plays what the Effects bus asks for, from the pool "particles".
class EffectsImplementation {
public:
    /// Start-up hook, before the first scene.
    static void Init();
    /// All particles of the effect play, and when the last ones can be gone, after 4 seconds at the earliest, it
    /// returns to the pool. None, and a line in the log, when the pool doesn't have it.
    static Ref<SceneObject> SpawnEffect(Vec3 position, std::string_view effectName);
};

}  // namespace Tolvar::SDK
