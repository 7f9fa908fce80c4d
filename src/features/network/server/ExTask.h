#pragma once

#include "core/Core.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK::Network::ExTask {

/// Waits while `task` runs, without taking its result or failure. An empty or finished task causes no wait.
inline Routine<> WaitFor(RoutineRef<> task) {
    while (task.IsRunning()) co_await Frame();
}

}  // namespace Tolvar::SDK::Network::ExTask
