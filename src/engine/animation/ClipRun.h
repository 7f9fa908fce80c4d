#pragma once

#include <optional>

#include "engine/animation/AnimationClip.h"
#include "engine/events/Event.h"

namespace Engine {

/// How far a clip is that somebody plays.
struct ClipRun {
    Ref<AnimationClip> clip;
    double time = 0;                 // in seconds; those of a looping clip go on rising
    bool isFresh = true;             // the events at its very beginning are still to come
    std::optional<bool> loops = {};  // instead of what the clip says

    bool Loops() const { return clip && loops.value_or(clip->Loops()); }
    /// The time in the clip itself.
    float TimeInClip() const;
};

/// Moves clips on and calls the events that they come past: each at most once a frame, however long that was, and also
/// when the clip was begun twice in it.
class ClipEvents {
public:
    void Advance(ClipRun& run, double seconds);
    /// To be called when the frame's movements are shown: an event may end the player. The listeners hear of all of
    /// them, also of those that are no operation of the object.
    void Call(SceneObject& player, const Event<const AnimationClip::Event&>& listeners = {});

private:
    struct Passed {
        Ref<AnimationClip> clip;
        size_t event;

        bool operator==(const Passed&) const = default;
    };

    std::vector<Passed> passed;
    size_t called = 0;  // so many of them are done
    uint64_t frame = 0;
};

}  // namespace Engine
