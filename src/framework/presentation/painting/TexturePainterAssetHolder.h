#pragma once

#include "engine/scene/Component.h"
#include "presentation/painting/ITexturePainterTarget.h"
#include "presentation/painting/TexturePainterAsset.h"

namespace Tolvar::SDK {

/// Brings a painted texture into a scene, one that designers name or else one of its own, and hands it to a target
/// while it is on.
class TexturePainterAssetHolder : public Component, public IPaintedTextureProvider {
public:
    static void Describe(TypeBuilder<TexturePainterAssetHolder>& type);

    Ref<IPaintedTextureProvider> Data() const;
    void SetData(Ref<IPaintedTextureProvider> newData);
    Ref<ITexturePainterTarget> Target() const { return target; }
    void SetTarget(Shared<ITexturePainterTarget> newTarget);
    /// Sees to it that there is one: a holder of itself holds nothing, and without data it makes some of its own.
    void ValidateAsset();

    Ref<Texture> GetTexture() const override;
    Ref<Texture> GetReadableTexture() const override;
    void Apply(const Gpu::Texture& drawn) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<IPaintedTextureProvider> data;
    Owned<TexturePainterAsset> dataLocal;  // as long as `data` names none
    Shared<ITexturePainterTarget> target;
};

}  // namespace Tolvar::SDK
