/*
 * Shows a selectable part of a texture and decides which picture stands in without one.
 */
#include "engine/canvas/TextureImage.h"

namespace Engine {

void TextureImage::Describe(TypeBuilder<TextureImage>& type) {
    type.Name("TextureImage").Base<Graphic>().Field("texture", &TextureImage::texture).Field("uv", &TextureImage::uv);
}

void TextureImage::SetUv(const Rectangle& newUv) {
    uv = newUv;
    MarkMesh();
}

const Gpu::Texture& TextureImage::Picture() const {
    static const Gpu::Texture Nothing;  // a destroyed texture draws nothing, not white
    // An Id of 0 means that no texture is set; a destroyed one still has its Id.
    if (texture.Id() == 0) return Gpu::Texture::White();
    return texture ? texture->Picture() : Nothing;
}

}  // namespace Engine
