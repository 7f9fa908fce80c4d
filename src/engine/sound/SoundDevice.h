#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

class SoundClip;
class SoundOutput;
class Voice;

/// The position and orientation from which the world is heard.
struct Listener {
    Vec3 position;
    Quaternion rotation;
};

/// Advances the voices and outputs them to the sound card, to memory or nowhere.
class SoundDevice {
public:
    enum class Kind {
        Card,    // silent if there is no sound card
        Memory,  // into `recording`
        None,
    };

    explicit SoundDevice(Kind kind);
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;
    ~SoundDevice();

    /// Returns the most recently created device, or a silent one if there is none.
    static SoundDevice& Current();

    /// Returns whether samples are needed at all, for a sound card or a recording.
    bool HasOutput() const { return output != nullptr; }

    /// Returns the seconds since the device was created. With a sound card this is the card's clock, which drifts from
    /// other clocks; use it for sample-accurate scheduling.
    double Clock() const { return clock; }

    /// Without a listener nothing is audible.
    std::optional<Listener> listener;

    /// Call it once per frame, after all voices are set up, with the frame's real duration. While the application is
    /// paused, the clock and all voices stand still; afterwards they fade in where they were.
    void Update(double seconds);
    /// Lets all voices stand still until the next update.
    void Pause();

    /// Frees the device's copy of a clip, once no voice plays it any more. Playing the clip makes a new copy.
    void Forget(const SoundClip& clip);

    /// Interleaved stereo samples.
    std::vector<float> recording;

private:
    friend class Voice;

    bool FollowsCard() const { return output != nullptr && kind == Kind::Card; }
    double SecondsOfCard(double frameSeconds);
    void FadeIn(double seconds);
    void ShareChannels();
    void Start(Voice& voice);
    /// Releases the voice's channel. If the voice is still playing, the next update assigns another.
    void Silence(Voice& voice);
    void Run(double seconds);
    Voice& SpareVoice();

    static inline SoundDevice* current = nullptr;
    SoundDevice* covered;

    Kind kind;
    std::unique_ptr<SoundOutput> output;
    double clock = 0;
    double stillness = 0;  // for how long the card's clock has stood still
    float volume = 1;      // below 1 during a pause and the fade-in after it
    std::vector<Voice*> playing;
    std::vector<std::unique_ptr<Voice>> spareVoices;
};

}  // namespace Engine
