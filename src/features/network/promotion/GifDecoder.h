#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "core/Core.h"
#include "engine/gpu/Pixels.h"

namespace Tolvar::SDK {

struct GifFrame {
    Gpu::Pixels pixels;
    float seconds = 0;
};

/// Decodes a GIF file into complete frames. Throws if the file is damaged, has more than 300 frames, or has more than
/// 16 million pixels in all frames together. It may be called from any thread.
std::vector<GifFrame> DecodeGif(std::span<const uint8_t> file);

}  // namespace Tolvar::SDK
