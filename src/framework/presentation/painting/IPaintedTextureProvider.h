#pragma once

#include <optional>

#include "core/Core.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK {

/// Has a painted texture: a control picture whose channels say how much of what is where.
class IPaintedTextureProvider {
public:
    virtual ~IPaintedTextureProvider() = default;

    virtual Ref<Texture> GetTexture() const = 0;
    /// One whose pixels can be read.
    virtual Ref<Texture> GetReadableTexture() const = 0;
    /// Takes over what has been drawn.
    virtual void Apply(const Gpu::Texture& drawn) = 0;

    /// 0 without a texture.
    virtual int Width() const;
    virtual int Height() const;
    virtual Cell Size() const { return {Width(), Height()}; }
    virtual std::optional<Gpu::PixelFormat> Format() const;
};

}  // namespace Tolvar::SDK
