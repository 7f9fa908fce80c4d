#pragma once

#include <cstddef>

namespace Engine {

/// Memory for the frames of routines: what one gives back the next takes, so none allocates once the game is warm.
/// Under the sanitizers it is plain memory, for a late touch would go unseen.
namespace FramePool {

void* Take(std::size_t size);
void GiveBack(void* memory, std::size_t size);

}  // namespace FramePool
}  // namespace Engine
