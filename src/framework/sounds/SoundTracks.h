#pragma once

#include "engine/animation/Sequence.h"
#include "engine/math/Math.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

/// A sequence track that changes the music volume while one of its blocks is playing.
class TimelineBGMVolumeTrack final : public SequenceTrack {
public:
    struct Block : SequenceBlock {
        static void Describe(TypeBuilder<Block>& type);
        float Volume = 0;
    };

    static void Describe(TypeBuilder<TimelineBGMVolumeTrack>& type);

    float End() const override;
    void Show(SequencePlayer& player, double time, double seconds) override;
    void Leave() override;

private:
    std::vector<Block> blocks;
};

/// A sequence track that plays a sound effect at the start of each block, positioned relative to the bound object.
class AudioFXTrack final : public SequenceTrack {
public:
    struct Block : SequenceBlock {
        static void Describe(TypeBuilder<Block>& type);
        Ref<SDK::Sound> Sound;
        Vec3 Position;  // The offset from the object; mirrored when the object is flipped.
        float Volume = 1;
    };

    static void Describe(TypeBuilder<AudioFXTrack>& type);

    float End() const override;
    void Show(SequencePlayer& player, double time, double seconds) override;

private:
    std::vector<Block> blocks;
};

}  // namespace Tolvar::SDK
