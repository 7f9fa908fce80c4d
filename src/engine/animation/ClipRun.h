#pragma once

#include <optional>

#include "engine/animation/AnimationClip.h"
#include "engine/events/Event.h"

namespace Engine {

/// The playback position of a clip.
struct ClipRun {
    Ref<AnimationClip> clip;
    double time = 0;                 // in seconds; keeps growing when the clip loops
    bool isFresh = true;             // the events at time 0 have not fired yet
    std::optional<bool> loops = {};  // overrides the clip's loop setting

    bool Loops() const { return clip && loops.value_or(clip->Loops()); }
    /// Returns the position within the clip, in seconds.
    float TimeInClip() const;
};

/// Advances clips and fires the events that they pass. Each event fires at most once per frame, even in a long frame or
/// if the clip was restarted during it.
class ClipEvents {
public:
    void Advance(ClipRun& run, double seconds);
    /// Fires the collected events. Call it after applying the pose, because an event may destroy the player.
    /// `listeners` is raised for all events, including those that name no operation of the object.
    void Call(SceneObject& player, const Event<const AnimationClip::Event&>& listeners = {});

private:
    struct Passed {
        Ref<AnimationClip> clip;
        size_t event;

        bool operator==(const Passed&) const = default;
    };

    std::vector<Passed> passed;
    size_t called = 0;  // the number of events already fired
    uint64_t frame = 0;
};

}  // namespace Engine
