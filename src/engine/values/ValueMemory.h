#pragma once

#include <cstddef>

namespace Engine {

/// A block allocator for value lists and maps. Data trees consist of many small pieces that are created and freed
/// together, so blocks are freed as a whole. Sanitizer builds use the normal heap to detect use after free.
class ValueMemory {
public:
    static void* Take(size_t size);
    static void GiveBack(void* memory, size_t size);

    /// A standard allocator that uses this memory.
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
