/*
 * Forwards texture calls to the provider that Data yields: the assigned one, or else the local
 * asset that ValidateAsset makes. The target is given this holder, not the data behind it, through
 * Init and DeInit on enabling, disabling and a change of target.
 */
#include "presentation/painting/TexturePainterAssetHolder.h"

namespace Tolvar::SDK {

void TexturePainterAssetHolder::Describe(TypeBuilder<TexturePainterAssetHolder>& type) {
    type.Name("Tolvar.SDK.TexturePainter.TexturePainterAssetHolder")
        .Base<Component>()
        .Field("data", &TexturePainterAssetHolder::data)
        .Field("target", &TexturePainterAssetHolder::target);
}

Ref<IPaintedTextureProvider> TexturePainterAssetHolder::Data() const {
    return data ? data : Ref<IPaintedTextureProvider>(dataLocal.Get());
}

void TexturePainterAssetHolder::SetData(Ref<IPaintedTextureProvider> newData) {
    // Data includes the local asset, so passing that one back ends here. Assigning it to `data`
    // would make ValidateAsset release it.
    if (newData == Data()) return;
    data = newData;
    ValidateAsset();
    // Init can therefore come twice in a row, without a DeInit in between.
    if (IsActiveAndEnabled() && target) target->Init(*this);  // it still uses the old texture
}

void TexturePainterAssetHolder::SetTarget(Shared<ITexturePainterTarget> newTarget) {
    const bool isOn = IsActiveAndEnabled();
    if (isOn && target) target->DeInit(*this);
    target = std::move(newTarget);
    if (isOn && target) target->Init(*this);
}

void TexturePainterAssetHolder::ValidateAsset() {
    // A holder is a provider too. As its own data, it would forward each call to itself without
    // end.
    if (data == this) data = nullptr;
    if (data) {
        dataLocal = {};
        return;
    }
    if (!dataLocal) {
        dataLocal = MakeOwned<TexturePainterAsset>();
        dataLocal->TextureCreate();
    }
    dataLocal->SetName("Local: " + Name());
}

Ref<Texture> TexturePainterAssetHolder::GetTexture() const {
    const Ref<IPaintedTextureProvider> provider = Data();
    return provider ? provider->GetTexture() : nullptr;
}

Ref<Texture> TexturePainterAssetHolder::GetReadableTexture() const {
    const Ref<IPaintedTextureProvider> provider = Data();
    return provider ? provider->GetReadableTexture() : nullptr;
}

void TexturePainterAssetHolder::Apply(const Gpu::Texture& drawn) {
    if (const Ref<IPaintedTextureProvider> provider = Data()) provider->Apply(drawn);
}

void TexturePainterAssetHolder::OnEnable() {
    // Must come before Init, during which the target may already ask for the texture.
    ValidateAsset();
    if (target) target->Init(*this);
}

void TexturePainterAssetHolder::OnDisable() {
    if (target) target->DeInit(*this);
}

}  // namespace Tolvar::SDK
