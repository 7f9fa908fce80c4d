/*
 * Stands in for another provider without keeping a texture of its own: reads go straight to the
 * target, and only Apply looks at the mask.
 */
#pragma once

#include "engine/assets/Asset.h"
#include "presentation/painting/ChannelMask.h"
#include "presentation/painting/ChannelMixer.h"
#include "presentation/painting/IPaintedTextureProvider.h"

namespace Tolvar::SDK {

/// Wraps another painted texture and restricts painting to some of its channels.
class TexturePainterAssetProxy final : public Asset, public IPaintedTextureProvider {
public:
    static void Describe(TypeBuilder<TexturePainterAssetProxy>& type);

    Ref<IPaintedTextureProvider> Target() const { return target; }

    // None if there is no target or the target has no texture itself.
    Ref<Texture> GetTexture() const override { return target ? target->GetTexture() : nullptr; }
    Ref<Texture> GetReadableTexture() const override { return target ? target->GetReadableTexture() : nullptr; }
    void Apply(const Gpu::Texture& drawn) override;

private:
    Ref<IPaintedTextureProvider> target;
    // With this default, Apply passes pictures on without mixing.
    ChannelMask mask = ChannelMask::RGBA;
    ChannelMixer mixer;
};

}  // namespace Tolvar::SDK
