#pragma once

#include <string_view>

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Plays the effects requested through Effects, using the pool "particles".
class EffectsImplementation {
public:
    /// Start-up hook, before the first scene.
    static void Init();
    /// Plays all particle systems of the effect and returns it to the pool when they have finished, after at least 4
    /// seconds. Logs and returns none if the pool has no such effect.
    static Ref<SceneObject> SpawnEffect(Vec3 position, std::string_view effectName);
};

}  // namespace Tolvar::SDK
