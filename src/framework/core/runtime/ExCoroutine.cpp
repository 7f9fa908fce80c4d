/*
 * Makes delayed calls as routines on their owner. One sleeps for the given game time, the other
 * compares a deadline with the clock about once a second.
 */
#include "core/runtime/ExCoroutine.h"

#include "core/runtime/Deadline.h"

namespace Tolvar::SDK {

namespace {

Routine<> Caller(Action<> action, double seconds) {
    co_await Seconds(seconds);
    if (action.IsLiving()) action();
}

Routine<> CallerClock(Action<> action, double seconds) {
    // Makes the call wait a frame even for 0 seconds, when the loop below ends at once.
    co_await Frame();
    // Drops fractions: 2.9 becomes 2.
    const Deadline end = Deadline::In(static_cast<int64_t>(seconds));
    while (end.IsRunning()) co_await Seconds(1);
    if (action.IsLiving()) action();
}

}  // namespace

RoutineRef<> ExCoroutine::CallTimeout(const Ref<Component>& owner, Action<> action, double seconds) {
    return owner ? owner->Start(Caller(std::move(action), seconds)) : RoutineRef<>();
}

RoutineRef<> ExCoroutine::CallTimeoutByClock(const Ref<Component>& owner, Action<> action, double seconds) {
    return owner ? owner->Start(CallerClock(std::move(action), seconds)) : RoutineRef<>();
}

}  // namespace Tolvar::SDK
