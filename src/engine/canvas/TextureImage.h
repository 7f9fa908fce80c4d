#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/drawing/Texture.h"

namespace Engine {

/// Shows a whole texture, or a part of it: pictures that were downloaded, painted or drawn by a camera.
class TextureImage final : public Graphic {
public:
    static void Describe(TypeBuilder<TextureImage>& type);

    /// Without a texture the image is plain white.
    Ref<Texture> GetTexture() const { return texture; }
    void SetTexture(Ref<Texture> newTexture) { texture = newTexture; }
    /// The part shown, in texture coordinates.
    const Rectangle& Uv() const { return uv; }
    void SetUv(const Rectangle& newUv);

protected:
    void Build(GraphicMesh& mesh, const Rectangle& area) override { mesh.AddQuad(area, uv, ToColor8(GetColor())); }
    const Gpu::Texture& Picture() const override;

private:
    Ref<Texture> texture;
    Rectangle uv{{0, 0}, {1, 1}};
};

}  // namespace Engine
