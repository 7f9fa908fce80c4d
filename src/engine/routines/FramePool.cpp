/*
 * Keeps freed blocks in one linked list per size class, so that a later request of a similar size
 * avoids the heap.
 */
#include "engine/routines/FramePool.h"

#include <array>
#include <new>

namespace Engine::FramePool {

#ifdef TOWN_SANITIZED

void* Take(std::size_t size) { return ::operator new(size); }
void GiveBack(void* memory, std::size_t) { ::operator delete(memory); }

#else

namespace {

constexpr std::size_t Step = 64, Largest = 4096;

struct Free {
    Free* next;
};

constinit std::array<Free*, Largest / Step + 1> freeBySize{};

}  // namespace

void* Take(std::size_t size) {
    if (size > Largest) return ::operator new(size);
    // Rounds up to whole steps: 65 bytes give kind 2, a block of 128.
    const std::size_t kind = (size + Step - 1) / Step;
    if (freeBySize[kind] == nullptr) return ::operator new(kind * Step);
    Free* taken = freeBySize[kind];
    freeBySize[kind] = taken->next;
    return taken;
}

void GiveBack(void* memory, std::size_t size) {
    if (size > Largest) return ::operator delete(memory);
    const std::size_t kind = (size + Step - 1) / Step;
    // The link lives in the freed block itself, so `size` must round to the same kind as in Take.
    freeBySize[kind] = new (memory) Free{freeBySize[kind]};
}

#endif

}  // namespace Engine::FramePool
