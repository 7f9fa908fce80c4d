#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/objects/Ref.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace Engine {

class SoundClip;

/// The playback parameters of a channel.
struct Tone {
    float volume = 1;
    float side = 0;   // from -1, left, to 1
    float width = 1;  // the stereo width; 0 makes the clip a point source
    float pitch = 1;
    bool loop = false;

    bool operator==(const Tone&) const = default;
};

/// OpenAL output to the sound card or to memory, with a fixed number of channels that play one clip each.
class SoundOutput {
public:
    static constexpr int Channels = 64;
    /// How many seconds ahead of its start a clip may be submitted. A frame longer than this makes the clip late.
    static constexpr double Lead = 1.5;

    /// Opens the output and starts its clock at `clock`. Throws std::runtime_error if there is no sound card.
    SoundOutput(bool inMemory, double clock);
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;
    ~SoundOutput();

    /// Stops the clock and all channels until Resume is called.
    void Pause();
    void Resume();
    void SetVolume(float volume);

    /// Returns the time in seconds, derived from the number of mixed samples.
    double Clock() const;
    /// For output to memory: mixes up to the clock time `until` and appends the samples to `recording`.
    void Record(double until, std::vector<float>& recording);

    /// Plays `clip` from position `second` at the time `clock`. If that time has passed, it starts at once and `clock`
    /// is set to the actual start. Returns the channel, or -1 if none is free.
    int Start(const SoundClip& clip, double second, double& clock, const Tone& tone);
    /// Changes a channel's parameters. Returns false if its queued samples depend on the old ones; it must then be
    /// restarted.
    bool Tune(int channel, const Tone& tone);
    /// Fades the channel out to avoid a click. It becomes free a few frames later.
    void Stop(int channel);
    void FreeStopped();
    /// Frees the copy of a clip that playing it has made, as soon as no channel uses it.
    void Forget(const SoundClip& clip);

private:
    struct Channel {
        unsigned source = 0;
        unsigned lead = 0;  // a buffer of silence that precedes the clip
        Tone tone;
        bool isFree = true;
        bool hasLead = false;
        double stopClock = -1;  // when it began to fade out
    };
    struct Upload {
        Ref<const SoundClip> clip;
        unsigned buffer;
    };

    unsigned BufferOf(const SoundClip& clip);
    void FreeUnused();
    void QueueLead(Channel& channel, const SoundClip& clip, int silence, int first);

    const double startClock;
    ALCdevice_struct* device;
    ALCcontext_struct* context = nullptr;
    ALCcontext_struct* covered;
    std::array<Channel, Channels> channels;
    std::vector<Upload> uploads;
    std::vector<int16_t> leadSamples;
};

}  // namespace Engine
