#pragma once

#include "engine/assets/Asset.h"
#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

/// A square painted texture: a picture from a file without an opacity channel, or one that is made at run time in a
/// single colour.
class TexturePainterAsset final : public Asset, public IPaintedTextureProvider {
public:
    static void Describe(TypeBuilder<TexturePainterAsset>& type);

    Ref<Texture> GetTexture() const override { return texture ? texture : made; }
    Ref<Texture> GetReadableTexture() const override { return GetTexture(); }
    /// Copies `drawn` to the lower left corner, cropping whatever doesn't fit.
    void Apply(const Gpu::Texture& drawn) override;
    std::optional<Gpu::PixelFormat> Format() const override { return format; }

    Color BaseColor() const { return baseColor; }
    /// Takes effect when the texture is next created.
    void SetSize(int pixels) { size = pixels; }

    /// Creates the texture unless it exists.
    void TextureCreate();
    void TextureFree();
    void TextureRecreate();
    /// Returns whether the texture has the size and the format that it would be created with.
    bool TextureIsValid() const;

    void OnLoaded() override { TextureCreate(); }

private:
    Ref<Texture> texture;
    Owned<Texture> made;  // used when no file supplies the texture
    int size = 256;
    Color baseColor = White;
    Gpu::PixelFormat format = Gpu::PixelFormat::Rgba8;
};

}  // namespace Tolvar::SDK
