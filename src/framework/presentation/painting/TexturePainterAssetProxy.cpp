/*
 * Forwards painting to the target, after combining it with the target's current picture if the
 * mask leaves out a channel. Without a target, painting has no effect.
 */
#include "presentation/painting/TexturePainterAssetProxy.h"

namespace Tolvar::SDK {

void TexturePainterAssetProxy::Describe(TypeBuilder<TexturePainterAssetProxy>& type) {
    type.Name("Tolvar.SDK.TexturePainter.TexturePainterAssetProxy")
        .Base<Asset>()
        .Field("target", &TexturePainterAssetProxy::target)
        .Field("mask", &TexturePainterAssetProxy::mask);
}

void TexturePainterAssetProxy::Apply(const Gpu::Texture& drawn) {
    if (!target) return;
    if (mask == ChannelMask::RGBA) return target->Apply(drawn);
    const Ref<Texture> old = target->GetTexture();
    // Both matrices come from the same mask, and the result has the size of `drawn`, not that of
    // the old picture.
    target->Apply(mixer.Mix(
        drawn.Width(), drawn.Height(),
        std::array{ChannelMixer::Source{old ? &old->Picture() : nullptr, ExChannelMask::GetMatrixMask(mask, true)},
                   ChannelMixer::Source{&drawn, ExChannelMask::GetMatrixMask(mask)}}));
}

}  // namespace Tolvar::SDK
