#pragma once

#include "engine/scene/Component.h"
#include "presentation/painting/ITexturePainterTarget.h"
#include "presentation/painting/TexturePainterAsset.h"

namespace Tolvar::SDK {

/// Holds a painted texture in a scene, either an assigned one or its own, and passes it to a target while enabled.
class TexturePainterAssetHolder : public Component, public IPaintedTextureProvider {
public:
    static void Describe(TypeBuilder<TexturePainterAssetHolder>& type);

    Ref<IPaintedTextureProvider> Data() const;
    void SetData(Ref<IPaintedTextureProvider> newData);
    Ref<ITexturePainterTarget> Target() const { return target; }
    void SetTarget(Shared<ITexturePainterTarget> newTarget);
    /// Ensures that there is data: drops a reference to itself, and creates local data if none is assigned.
    void ValidateAsset();

    Ref<Texture> GetTexture() const override;
    Ref<Texture> GetReadableTexture() const override;
    void Apply(const Gpu::Texture& drawn) override;

    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<IPaintedTextureProvider> data;
    Owned<TexturePainterAsset> dataLocal;  // used while `data` is none
    Shared<ITexturePainterTarget> target;
};

}  // namespace Tolvar::SDK
