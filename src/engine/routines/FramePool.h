#pragma once

#include <cstddef>

namespace Engine {

/// Recycles the memory of routines, so that starting one stops allocating after warm-up. Sanitizer builds use the
/// normal heap to detect use after free.
namespace FramePool {

void* Take(std::size_t size);
void GiveBack(void* memory, std::size_t size);

}  // namespace FramePool
}  // namespace Engine
