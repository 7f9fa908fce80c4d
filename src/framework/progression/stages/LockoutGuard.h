#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Keeps lessons from locking the player out:
/// - While a lesson holds the camera, at least one of the entities that it asks for stays in sight.
/// - If the player taps although nothing on the screen has answered for a while, all restrictions end, and so do the
///   lessons that left nothing to tap.
class LockoutGuard {
public:
    static void SubscribeEvents();
    static void Reset();

    /// Watches the owner of an input restriction, which is a stage controller, until that restriction ends.
    static void Watch(Component& owner);
};

}  // namespace Tolvar::SDK
