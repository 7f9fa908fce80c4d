/*
 * Draws the sources one by one onto a new texture, setting each one's matrix just before its draw
 * because they all share one material.
 */
#include "presentation/painting/ChannelMixer.h"

namespace Tolvar::SDK {

Gpu::Texture ChannelMixer::Mix(int width, int height, std::span<const Source> sources) {
    static const int channels = Gpu::ShaderValue::Name("_RemapMatrix");
    Gpu::Texture mixed(width, height, {.premultiplied = false});
    // With both factors One, a draw adds to what is there: 0.25 over 0.5 gives 0.75.
    Material& material = remap.Get(Gpu::BlendFactor::One, Gpu::BlendFactor::One);
    Gpu::Pass pass({.target = &mixed});
    for (const Source& source : sources) {
        if (source.picture == nullptr) continue;
        material.Values().Set({channels, source.channels});
        pass.Draw(material.Paint(source.picture), mixed.Area());
    }
    return mixed;
}

}  // namespace Tolvar::SDK
