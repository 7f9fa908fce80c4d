#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK {

/// Provides a painted control texture, whose channels hold weights for a shader.
class IPaintedTextureProvider {
public:
    virtual ~IPaintedTextureProvider() = default;

    virtual Ref<Texture> GetTexture() const = 0;
    /// Returns a texture whose pixels can be read back.
    virtual Ref<Texture> GetReadableTexture() const = 0;
    /// Stores `drawn` as the texture's new contents.
    virtual void Apply(const Gpu::Texture& drawn) = 0;

    /// Returns the width in pixels, or 0 without a texture.
    virtual int Width() const;
    virtual int Height() const;
    virtual Cell Size() const { return {Width(), Height()}; }
    virtual std::optional<Gpu::PixelFormat> Format() const;
};

}  // namespace Tolvar::SDK
