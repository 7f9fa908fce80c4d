#pragma once

#include <span>

#include "engine/gpu/Texture.h"
#include "presentation/painting/MaterialCache.h"

namespace Tolvar::SDK {

/// Makes a picture out of the colour channels of others.
class ChannelMixer {
public:
    struct Source {
        const Gpu::Texture* picture;  // none: nothing
        Matrix4 channels;             // column i says where its channel i goes
    };

    /// Each source covers all of it; what several send into one channel is added up.
    Gpu::Texture Mix(int width, int height, std::span<const Source> sources);

private:
    MaterialCache remap{"Hidden/ChannelRemap"};
};

}  // namespace Tolvar::SDK
