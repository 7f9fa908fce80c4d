#pragma once

#include "engine/animation/Sequence.h"
#include "engine/math/Math.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

/// Turns the music down, or up, while one of its blocks plays.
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

/// Plays effects when their blocks begin, beside the object of its key.
class AudioFXTrack final : public SequenceTrack {
public:
    struct Block : SequenceBlock {
        static void Describe(TypeBuilder<Block>& type);
        Ref<SDK::Sound> Sound;
        Vec3 Position;  // from the object, on its other side when it is mirrored
        float Volume = 1;
    };

    static void Describe(TypeBuilder<AudioFXTrack>& type);

    float End() const override;
    void Show(SequencePlayer& player, double time, double seconds) override;

private:
    std::vector<Block> blocks;
};

}  // namespace Tolvar::SDK
