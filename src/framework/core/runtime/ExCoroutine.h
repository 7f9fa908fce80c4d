#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Delayed calls that are cancelled when their owner is disabled. If it is already disabled or dead, nothing is called
/// and the handle is empty.
class ExCoroutine {
public:
    /// Calls `action` after `seconds` of game time, in the next frame at the earliest.
    static RoutineRef<> CallTimeout(const Ref<Component>& owner, Action<> action, double seconds = 0);
    /// Calls `action` after whole seconds of clock time, which also passes while the game is in the background.
    static RoutineRef<> CallTimeoutByClock(const Ref<Component>& owner, Action<> action, double seconds);
};

}  // namespace Tolvar::SDK
