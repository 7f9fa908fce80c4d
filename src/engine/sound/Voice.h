#pragma once

#include <algorithm>

#include "engine/math/Math.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundGroup.h"
#include "engine/sound/SoundOutput.h"

namespace Engine {

class SoundDevice;

/// How a voice grows quieter between its two distances.
enum class RollOff : uint8_t {
    Natural,  // half as loud at twice the distance
    Linear,   // down to silence at the maximum
};

/// How a voice sounds. All of it may change at any time and is heard from the next frame on.
struct VoiceSettings {
    /// All but the place and the group, which their holder knows.
    static void Describe(TypeBuilder<VoiceSettings>& type);

    float volume = 1;        // above 1 too
    float pitch = 1;         // 2 is an octave higher and twice as fast
    float pan = 0;           // from -1, left, to 1
    float spatialShare = 0;  // 0 is heard alike everywhere, 1 by its place alone
    Vec3 position{};
    float minDistance = 1, maxDistance = 500;
    RollOff rollOff = RollOff::Natural;
    bool loop = false;
    Ref<const SoundGroup> group{};

    /// Seconds of the clip in one second. A clip can't stand still or run backwards.
    float Speed() const { return std::max(pitch, 0.01f); }
};

/// Plays a clip at once, later or at an exact time. Its times run whether or not anybody hears it.
class Voice : public VoiceSettings {
public:
    Voice() = default;
    Voice(const Voice&) = delete;
    Voice& operator=(const Voice&) = delete;
    ~Voice() { Stop(); }

    const Ref<const SoundClip>& Clip() const { return clip; }
    /// Another clip than before stops the voice.
    void SetClip(Ref<const SoundClip> newClip);

    /// Plays from the time set last, else from the beginning; again if it plays already. Without a clip nothing
    /// happens.
    void Play(double delay = 0);
    /// Starts at a time of the device's clock.
    void PlayAt(double clock);
    /// Changes when a start that is still to come will come.
    void MoveStart(double clock);
    /// Plays a clip with the settings of this voice, beside whatever it plays itself.
    void PlayOnce(Ref<const SoundClip> other, float otherVolume = 1) const;

    /// Holds the clip, or the wait for its start, where it is.
    void Pause();
    void Resume();
    void Stop();

    /// Also while the start is to come; not while paused.
    bool IsPlaying() const { return device != nullptr; }
    bool IsPaused() const { return paused; }

    /// The place in the clip, in seconds.
    double Time() const { return time; }
    void SetTime(double seconds);
    /// When a playing voice gets, or got, to a place in its clip, on the device's clock; exactly so from the frame
    /// after its start on. Another voice that plays at this one's `ClockAt(Clip()->Length())` follows without a gap.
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
    int channel = -1;               // of the device's output, while it is among those heard
    Tone tone;
    // The card's clock has moved on since the frame began; a clip started in that frame still plays from its beginning.
    bool startsLate = false;
};

}  // namespace Engine
