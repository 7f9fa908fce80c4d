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

    /// The sample rate of the game's clips. The device is opened at the same rate, so that clips can follow each other
    /// with sample accuracy.
    static constexpr int UsualRate = 48000;

    /// Loads an .ogg or .wav file. Throws std::runtime_error if it is missing or unplayable.
    explicit SoundClip(const std::string& path);
    /// Creates a clip from samples. Stereo samples are interleaved, left first.
    SoundClip(std::vector<int16_t> samples, int channels, int rate = UsualRate);

    int Channels() const { return channels; }
    int Rate() const { return rate; }
    /// Returns the number of samples per channel.
    int Count() const { return count; }
    /// Returns the length in seconds.
    double Length() const { return static_cast<double>(count) / rate; }

    /// Returns the samples, blocking until the file is decoded.
    const std::vector<int16_t>& Samples() const { return samples.get(); }
    /// Frees the samples of a clip that comes from a file. They are decoded again when they are next needed.
    void Unload();

private:
    void LoadOgg(const std::string& path);
    void LoadWav(const std::string& path);
    void SetSamples(std::vector<int16_t> all);

    std::string source;  // the file; empty for a clip that was created from samples
    int channels = 1, rate = UsualRate, count = 0;
    std::shared_future<std::vector<int16_t>> samples;
};

}  // namespace Engine
