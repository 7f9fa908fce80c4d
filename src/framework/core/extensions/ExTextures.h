#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/drawing/Texture.h"
#include "engine/gpu/Pixels.h"

namespace Tolvar::SDK::ExTextures {

/// Returns the texture's pixels in ordinary memory. This stalls the GPU.
inline Gpu::Pixels GetReadableCopy(const Texture& texture) {
    return texture.Picture().Read().As(Gpu::PixelFormat::Rgba8);
}

/// Returns the bounds of the pixels in `source` that aren't fully transparent. The far edges of `source` count as
/// inside. With `flip`, rows are counted from the top. If all are transparent, the bounds are inverted.
Rectangle FindTrimRect(const Gpu::Pixels& pixels, std::optional<Rectangle> source = {}, bool flip = false);
inline Rectangle FindTrimRect(const Texture& texture, std::optional<Rectangle> source = {}, bool flip = false) {
    return FindTrimRect(GetReadableCopy(texture), source, flip);
}

}  // namespace Tolvar::SDK::ExTextures
