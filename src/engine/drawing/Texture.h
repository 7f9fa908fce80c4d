#pragma once

#include "engine/assets/Asset.h"
#include "engine/gpu/Texture.h"

namespace Engine {

/// A picture as objects share it: from a file, painted at run time, or drawn into by a camera.
class Texture : public Asset {
public:
    static void Describe(TypeBuilder<Texture>& type);

    Texture() = default;
    explicit Texture(Gpu::Texture newPicture) : picture(std::move(newPicture)) {}

    Gpu::Texture& Picture() { return picture; }
    const Gpu::Texture& Picture() const { return picture; }
    int Width() const { return picture.Width(); }
    int Height() const { return picture.Height(); }

private:
    Gpu::Texture picture;
};

}  // namespace Engine
