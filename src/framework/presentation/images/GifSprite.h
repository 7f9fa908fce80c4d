#pragma once

#include "core/Core.h"
#include "engine/canvas/TextureImage.h"

namespace Tolvar::SDK {

/// Plays an animated image: shows one picture after the other, over and over.
class GifSprite final : public Component {
public:
    static void Describe(TypeBuilder<GifSprite>& type);

    struct Frame {
        static void Describe(TypeBuilder<Frame>& type);

        Ref<Texture> texture;
        float seconds = 0;
    };

    /// Resumes after the frame shown last. If the component is disabled, it resumes when it is enabled.
    void Play();
    /// Stops at the current frame.
    void Stop() { playing = false; }
    bool Playing() const { return playing; }

    void OnEnable() override;

    std::vector<Frame> Textures;
    Ref<TextureImage> image;

private:
    Routine<> Animate();

    bool playing = false, loop = true;
    size_t currentTextureIndex = 0;
    RoutineRef<> run;
};

}  // namespace Tolvar::SDK
