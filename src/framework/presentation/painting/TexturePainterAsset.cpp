/*
 * Serves one texture, the file's if there is one and otherwise one made at run time. Creation
 * fills the new texture with the base colour and then announces it through the texture-changed
 * event. Apply only draws, so callers who want listeners to react must raise the event themselves.
 */
#include "presentation/painting/TexturePainterAsset.h"

#include "engine/gpu/Pass.h"
#include "presentation/painting/TexturePainterUtilities.h"

namespace Tolvar::SDK {

void TexturePainterAsset::Describe(TypeBuilder<TexturePainterAsset>& type) {
    type.Name("Tolvar.SDK.TexturePainter.TexturePainterAsset")
        .Base<Asset>()
        .Field("texture", &TexturePainterAsset::texture)
        .Field("size", &TexturePainterAsset::size)
        .Field("baseColor", &TexturePainterAsset::baseColor)
        .Field("format", &TexturePainterAsset::format);
}

void TexturePainterAsset::Apply(const Gpu::Texture& drawn) {
    const Ref<Texture> own = GetTexture();
    if (!own) return;
    // The factors One and Zero overwrite the old pixels, opacity included, instead of blending
    // with them.
    constexpr Gpu::Blend Replace{Gpu::BlendFactor::One, Gpu::BlendFactor::Zero};
    Gpu::Pass({.target = &own->Picture()}).Draw({.texture = &drawn, .blend = Replace}, drawn.Area());
}

void TexturePainterAsset::TextureCreate() {
    if (GetTexture()) return;
    Gpu::Texture picture(size, size, {.format = format, .premultiplied = false});
    picture.Fill(baseColor);
    made = MakeOwned<Texture>(std::move(picture));
    made->SetName("Texture");
    TexturePainterUtilities::CallTextureChanged(*this);
}

void TexturePainterAsset::TextureFree() {
    texture = nullptr;  // not destroyed, because others may use the same file
    made = {};
}

// Freeing also lets go of a file's texture, so the new one is made at run time whatever supplied
// the old one.
void TexturePainterAsset::TextureRecreate() {
    TextureFree();
    TextureCreate();
}

bool TexturePainterAsset::TextureIsValid() const {
    const Ref<Texture> own = GetTexture();
    return own && Size() == Cell{size, size} && own->Picture().Format() == format;
}

}  // namespace Tolvar::SDK
