#pragma once

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundOutput.h"

namespace Engine {

class SoundDevice;

/// How volume falls between the minimum and maximum distance.
enum class RollOff : uint8_t {
    Natural,  // half as loud at twice the distance
    Linear,   // down to silence at the maximum
};

/// The playback settings of a voice. Changes take effect in the next frame.
struct VoiceSettings {
    /// Describes all fields except the position and the group, which the owner sets.
    static void Describe(TypeBuilder<VoiceSettings>& type);

    float volume = 1;        // may exceed 1
    float pitch = 1;         // 2 is an octave higher and twice as fast
    float pan = 0;           // from -1, left, to 1
    float spatialShare = 0;  // 0 is non-positional, 1 fully positional
    Vec3 position{};
    float minDistance = 1, maxDistance = 500;
    RollOff rollOff = RollOff::Natural;
    bool loop = false;
    Ref<const SoundGroup> group{};

    /// Returns the playback rate, which is always positive.
    float Speed() const { return std::max(pitch, 0.01f); }
};

/// Plays a clip now, after a delay or at an exact time. Playback advances even while it is inaudible.
class Voice : public VoiceSettings {
public:
    Voice() = default;
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;
    ~Voice() { Stop(); }

    const Ref<const SoundClip>& Clip() const { return clip; }
    /// Sets the clip. Changing it stops the voice.
    void SetClip(Ref<const SoundClip> newClip);

    /// Starts or restarts playback at the position last set, by default the beginning. Does nothing without a clip.
    void Play(double delay = 0);
    /// Starts at a time of the device's clock.
    void PlayAt(double clock);
    /// Reschedules a start that hasn't happened yet.
    void MoveStart(double clock);
    /// Plays `other` with this voice's settings, in addition to its own clip.
    void PlayOnce(Ref<const SoundClip> other, float otherVolume = 1) const;

    /// Pauses playback, or the countdown to a delayed start.
    void Pause();
    void Resume();
    void Stop();

    /// Returns true while playing or waiting for a scheduled start, and false while paused.
    bool IsPlaying() const { return device != nullptr; }
    bool IsPaused() const { return paused; }

    /// The place in the clip, in seconds.
    double Time() const { return time; }
    void SetTime(double seconds);
    /// Returns the device time at which the voice reaches position `seconds`; exact from the frame after its start. A
    /// voice scheduled for `ClockAt(Clip()->Length())` follows without a gap.
    double ClockAt(double seconds) const;

private:
    friend class SoundDevice;

    void Join();
    void Leave();
    void Run(double seconds);

    Ref<const SoundClip> clip;
    double firstTime = 0;  // where Play begins
    double time = 0;
    double wait = 0;  // seconds until it starts
    bool paused = false;

    SoundDevice* device = nullptr;  // while it plays
    int channel = -1;               // the output channel, or -1 while inaudible
    Tone tone;
    // The card's clock has moved on since the frame began; a clip started in that frame still plays from its beginning.
    bool startsLate = false;
};

}  // namespace Engine
