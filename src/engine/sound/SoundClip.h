#pragma once

#include <cstdint>
#include <future>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"

namespace Engine {

/// A recorded sound, held in memory: even a long piece of music takes some 20 MB.
class SoundClip final : public Asset {
public:
    static void Describe(TypeBuilder<SoundClip>& type);

    /// Samples a second of the game's own clips. The sound card is asked for the same, so that one clip can follow
    /// another to the sample.
    static constexpr int UsualRate = 48000;

    /// An .ogg or .wav file. Throws std::runtime_error where there is none that can be played.
    explicit SoundClip(const std::string& file);
    /// With two channels, left and right samples take turns.
    SoundClip(std::vector<int16_t> samples, int channels, int rate = UsualRate);

    int Channels() const { return channels; }
    int Rate() const { return rate; }
    /// Samples of one channel.
    int Count() const { return count; }
    /// In seconds.
    double Length() const { return static_cast<double>(count) / rate; }

    /// Waits if the file is still being decoded.
    const std::vector<int16_t>& Samples() const { return samples.get(); }

private:
    void LoadOgg(const std::string& file);
    void LoadWav(const std::string& file);
    void SetSamples(std::vector<int16_t> all);

    int channels = 1, rate = UsualRate, count = 0;
    std::shared_future<std::vector<int16_t>> samples;
};

}  // namespace Engine
