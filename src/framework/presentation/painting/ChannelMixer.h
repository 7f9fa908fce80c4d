#pragma once

#include <span>

#include "engine/gpu/Texture.h"
#include "presentation/painting/MaterialCache.h"

namespace Tolvar::SDK {

/// Builds a texture from the colour channels of others.
class ChannelMixer {
public:
    struct Source {
        const Gpu::Texture* picture;  // a null source contributes nothing
        Matrix4 channels;             // column i is the output for input channel i
    };

    /// Stretches each source over the whole result and adds their contributions.
    Gpu::Texture Mix(int width, int height, std::span<const Source> sources);

private:
    MaterialCache remap{"Hidden/ChannelRemap"};
};

}  // namespace Tolvar::SDK
