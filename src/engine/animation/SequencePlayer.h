#pragma once

#include <map>

#include "engine/animation/Animated.h"
#include "engine/animation/Sequence.h"
#include "engine/events/Event.h"

namespace Engine {

/// Plays a sequence on the objects that are bound to its tracks.
class SequencePlayer final : public Animated {
public:
    static void Describe(TypeBuilder<SequencePlayer>& type);

    SequencePlayer() : Animated(Turn::Sequences) {}

    Ref<Sequence> GetSequence() const { return sequence; }
    /// Sets the sequence, stopping any current playback first.
    void SetSequence(Ref<Sequence> newSequence);

    /// Starts from the beginning and applies the first pose at once, or resumes after a pause. Does nothing while the
    /// player is disabled.
    void Play();
    /// Like `Play`, but stops at the end even if the sequence loops.
    void PlayOnce();
    void Pause() { isPaused = true; }
    void Stop();
    bool IsPlaying() const { return isPlaying && !isPaused; }
    /// Seconds since the beginning.
    double Time() const { return time; }
    /// Raised once per playback: at the end, or when the player is stopped or disabled before that.
    Event<SequencePlayer&> OnStopped;

    /// Returns the object, component or asset bound to a track's key, or none.
    Ref<Object> Binding(const std::string& key) const;
    void Bind(const std::string& key, Ref<Object> object) { bindings[key] = object; }
    /// Returns the bound scene object, or the object of the bound component. Returns the player's own object if the key
    /// is unbound, and null if the bound object was destroyed.
    SceneObject* ObjectOf(const std::string& key) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Animate(double seconds) override;
    void Show(double seconds);

    Ref<Sequence> sequence;
    std::map<std::string, Ref<Object>> bindings;
    bool playOnEnable = false;

    std::vector<Shared<SequenceTrack>> tracks;  // copies of the sequence's tracks
    double time = 0;
    bool isPlaying = false, isPaused = false, playsOnce = false;
};

}  // namespace Engine
