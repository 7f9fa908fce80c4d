/*
 * Derives size and format from GetTexture, asked anew at each call, so that the answers follow a
 * replaced texture and are 0 or nullopt without one.
 */
#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

int IPaintedTextureProvider::Width() const {
    const Ref<Texture> texture = GetTexture();
    return texture ? texture->Width() : 0;
}

int IPaintedTextureProvider::Height() const {
    const Ref<Texture> texture = GetTexture();
    return texture ? texture->Height() : 0;
}

std::optional<Gpu::PixelFormat> IPaintedTextureProvider::Format() const {
    const Ref<Texture> texture = GetTexture();
    return texture ? std::optional(texture->Picture().Format()) : std::nullopt;
}

}  // namespace Tolvar::SDK
