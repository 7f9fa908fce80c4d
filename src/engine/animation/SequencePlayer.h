#pragma once

#include <map>

#include "engine/animation/Animated.h"
#include "engine/animation/Sequence.h"
#include "engine/events/Event.h"

namespace Engine {

/// Plays a sequence with the objects that are bound to its tracks, wherever those are by then.
class SequencePlayer final : public Animated {
public:
    static void Describe(TypeBuilder<SequencePlayer>& type);

    SequencePlayer() : Animated(Turn::Sequences) {}

    Ref<Sequence> GetSequence() const { return sequence; }
    /// One that plays is stopped first.
    void SetSequence(Ref<Sequence> newSequence);

    /// From the beginning, which shows at once; goes on after a pause. Nothing happens while the player is off.
    void Play();
    void Pause() { isPaused = true; }
    void Stop();
    bool IsPlaying() const { return isPlaying && !isPaused; }
    /// Seconds since the beginning.
    double Time() const { return time; }
    /// Once for each time it was played: at the end, or when it is stopped or switched off before.
    Event<SequencePlayer&> OnStopped;

    /// The object, component or asset under the key of a track; none when nothing is bound.
    Ref<Object> Binding(const std::string& key) const;
    void Bind(const std::string& key, Ref<Object> object) { bindings[key] = object; }
    /// The scene object that is bound, or that of the component that is; the player's own for a key without a binding,
    /// null where the bound one has died.
    SceneObject* ObjectOf(const std::string& key) const;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Animate(double seconds) override;
    void Show(double seconds);

    Ref<Sequence> sequence;
    std::map<std::string, Ref<Object>> bindings;
    bool playOnEnable = false;

    std::vector<Shared<SequenceTrack>> tracks;  // copies of those of the sequence
    double time = 0;
    bool isPlaying = false, isPaused = false;
};

}  // namespace Engine
