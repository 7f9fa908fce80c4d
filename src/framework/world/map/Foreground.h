#pragma once

#include "core/Core.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

/// Draws an object that a building hides in front of the map, and lets taps reach it first. This applies to one object
/// at a time, until the player taps something else.
class Foreground {
public:
    /// Start-up hook.
    static void Init();
    static void Reset();

    /// Does nothing if `object` isn't hidden.
    static void Bring(SceneObject& object);
    /// Returns the object in the foreground, or none.
    static Ref<SceneObject> Object();
};

}  // namespace Tolvar::SDK
