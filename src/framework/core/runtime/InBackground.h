#pragma once

#include <future>
#include <type_traits>

#include "core/runtime/Delay.h"
#include "engine/time/WorkTimer.h"

namespace Tolvar::SDK {

/// Runs `work` on another thread and returns its result. An exception reaches the caller.
template<class F>
Routine<std::invoke_result_t<F>> InBackground(F work) {
    auto result = std::async(std::launch::async, std::move(work));
    co_await Until{[&result] { return WorkTimer::IsReady(result); }};
    co_return result.get();
}

/// Returns a future that already holds `value`.
template<class T>
std::shared_future<T> ReadyFuture(T value) {
    std::promise<T> promise;
    promise.set_value(std::move(value));
    return promise.get_future().share();
}

}  // namespace Tolvar::SDK
