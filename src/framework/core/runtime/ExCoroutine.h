#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Calls after a while that belong to a component: they are dropped when it goes off. On one that is off or dead
/// already nothing is called, and the handle is empty.
class ExCoroutine {
public:
    /// After so many seconds of game time, and not before the next frame.
    static RoutineRef<> CallTimeout(const Ref<Component>& owner, Action<> action, double seconds = 0);
    /// The same in whole seconds of the clock, which goes on while the game is in the background.
    static RoutineRef<> CallTimeoutByClock(const Ref<Component>& owner, Action<> action, double seconds);
};

}  // namespace Tolvar::SDK
