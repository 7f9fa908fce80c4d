#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/math/Math.h"

namespace Engine {

class SoundOutput;
class Voice;

/// The ear in the world.
struct Listener {
    Vec3 position;
    Quaternion rotation;
};

/// Runs the voices and lets them be heard: through the sound card, as samples in memory, or not at all.
class SoundDevice {
public:
    enum class Kind {
        Card,    // silent where there is none
        Memory,  // into `recording`
        None,
    };

    explicit SoundDevice(Kind kind);
    SoundDevice(const SoundDevice&) = delete;
    SoundDevice& operator=(const SoundDevice&) = delete;
    ~SoundDevice();

    /// The one made last; a silent one while there is none.
    static SoundDevice& Current();

    /// Seconds since the device was made. With a sound card they are the card's own, which run a little faster or
    /// slower than other clocks: what has to meet to the sample goes by this one.
    double Clock() const { return clock; }

    /// Nothing is heard without one.
    std::optional<Listener> listener;

    /// Once a frame, when all voices are set for it, with the real seconds that the frame takes.
    void Update(double seconds);

    /// Left and right samples in turn.
    std::vector<float> recording;

private:
    friend class Voice;

    bool FollowsCard() const { return output != nullptr && kind == Kind::Card; }
    double SecondsOfCard(double frameSeconds);
    void ShareChannels();
    void Start(Voice& voice);
    /// Takes the voice's channel away. If it still plays, the next update gives it another.
    void Silence(Voice& voice);
    void Run(double seconds);
    Voice& SpareVoice();

    static inline SoundDevice* current = nullptr;
    SoundDevice* covered;

    Kind kind;
    std::unique_ptr<SoundOutput> output;
    double clock = 0;
    double stillness = 0;  // for how long the card's clock has stood still
    std::vector<Voice*> playing;
    std::vector<std::unique_ptr<Voice>> spareVoices;
};

}  // namespace Engine
