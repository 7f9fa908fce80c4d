#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Runs routines that belong to no scene, such as downloads: they go on while scenes come and go. Prefer
/// Delay::Coroutine, unless the routine may start before the scheduler exists, or its result goes to a callback.
class SmartCoroutine {
public:
    template<class T>
    static RoutineRef<T> Start(Routine<T> routine) {
        return Host().Start(std::move(routine));
    }
    /// Starts the routine and passes its result to `onDone`.
    template<class T>
    static RoutineRef<> Start(Routine<T> routine, std::type_identity_t<Action<T>> onDone) {
        return Start(CallWithResult(std::move(routine), std::move(onDone)));
    }
    static void StopAll() { Host().StopAll(); }

private:
    static Component& Host();

    template<class T>
    static Routine<> CallWithResult(Routine<T> routine, Action<T> onDone) {
        T result = co_await std::move(routine);
        if (onDone.IsLiving()) onDone(std::move(result));
    }
};

}  // namespace Tolvar::SDK
