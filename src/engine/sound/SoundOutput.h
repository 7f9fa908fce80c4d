#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/objects/Ref.h"

struct ALCdevice_struct;
struct ALCcontext_struct;

namespace Engine {

class SoundClip;

/// How a channel sounds.
struct Tone {
    float volume = 1;
    float side = 0;   // from -1, left, to 1
    float width = 1;  // of a stereo clip: at 0 it comes from one point
    float pitch = 1;
    bool loop = false;

    bool operator==(const Tone&) const = default;
};

/// The sound card, or memory in its place, through OpenAL: a fixed number of channels that play one clip each.
class SoundOutput {
public:
    static constexpr int Channels = 64;
    /// So many seconds before its start a clip may be handed over; a frame that takes longer makes it late.
    static constexpr double Lead = 1.5;

    /// The clock goes on from the time given. Throws std::runtime_error where there is no sound card.
    SoundOutput(bool inMemory, double clock);
    SoundOutput(const SoundOutput&) = delete;
    SoundOutput& operator=(const SoundOutput&) = delete;
    ~SoundOutput();

    /// Counts the samples that were mixed.
    double Clock() const;
    /// In memory nothing is mixed by itself: mixes up to a time of the clock, and adds that to the recording.
    void Record(double until, std::vector<float>& recording);

    /// Plays a clip from one of its seconds on, at a time of the clock; when that has passed, at once, and sets it to
    /// the true one. Gives the channel, or -1 while none is free.
    int Start(const SoundClip& clip, double second, double& clock, const Tone& tone);
    /// False when the channel can't follow, because it holds samples made for the tone before: it has to start anew.
    bool Tune(int channel, const Tone& tone);
    /// The channel fades out, for a sudden end clicks, and is free again some frames later.
    void Stop(int channel);
    void FreeStopped();

private:
    struct Channel {
        unsigned source = 0;
        unsigned lead = 0;  // a buffer for what comes before the clip: silence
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
