#pragma once

#ifdef TOWN_SANITIZED

#include <sanitizer/allocator_interface.h>

#include <utility>

namespace Engine {

/// Returns the number of heap allocations made while `step` runs.
template<class F>
int CountAllocations(F&& step) {
    static bool isCounting = false;
    static int allocations = 0;
    [[maybe_unused]] static const int installed = __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t) { allocations += isCounting ? 1 : 0; }, [](const volatile void*) {});
    isCounting = true;
    step();
    isCounting = false;
    return std::exchange(allocations, 0);
}

}  // namespace Engine

#endif
