#pragma once

#include "engine/assets/Asset.h"
#include "engine/gpu/Texture.h"

namespace Engine {

class Material;

/// A shared image that is loaded from a file, painted at run time or rendered by a camera.
class Texture final : public Asset {
public:
    static void Describe(TypeBuilder<Texture>& type);

    Texture() = default;
    /// From a PNG or JPEG file.
    explicit Texture(const std::string& path);
    explicit Texture(Gpu::Texture newPicture) : picture(std::move(newPicture)) {}

    Gpu::Texture& Picture() { return picture; }
    const Gpu::Texture& Picture() const { return picture; }
    int Width() const { return picture.Width(); }
    int Height() const { return picture.Height(); }

    /// Draws the `uv` part of `source` over this whole texture, using `material`.
    void Draw(const Texture& source, const Material& material, const Rectangle& uv = {{0, 0}, {1, 1}});

private:
    Gpu::Texture picture;
};

}  // namespace Engine
