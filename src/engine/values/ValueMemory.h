#pragma once

#include <cstddef>

namespace Engine {

/// Memory for lists and maps of values: data trees come in thousands of small pieces that are made in a row, read
/// together and dropped together, so they stand side by side in blocks, which are freed as a whole. Under the
/// sanitizers it is plain memory, for a late touch would go unseen.
class ValueMemory {
public:
    static void* Take(size_t size);
    static void GiveBack(void* memory, size_t size);

    /// Puts the items of a container there.
    template<class T>
    struct Allocator {
        using value_type = T;

        Allocator() = default;
        template<class U>
        Allocator(const Allocator<U>&) {}

        T* allocate(size_t count) { return static_cast<T*>(Take(count * sizeof(T))); }
        void deallocate(T* memory, size_t count) { GiveBack(memory, count * sizeof(T)); }

        bool operator==(const Allocator&) const { return true; }
    };
};

}  // namespace Engine
