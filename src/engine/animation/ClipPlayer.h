#pragma once

#include <map>
#include <vector>

#include "engine/animation/Animated.h"
#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"
#include "engine/events/Event.h"

namespace Engine {

/// Plays clips on its object, in sequence or with cross-fades. The animated values are kept when a clip ends.
class ClipPlayer final : public Animated {
public:
    static void Describe(TypeBuilder<ClipPlayer>& type);

    ClipPlayer() : Animated(Turn::Clips) {}

    /// Playback options: the seconds over which the previous clip fades out, and an override of the clip's loop
    /// setting.
    struct Manner {
        float fade = 0;
        std::optional<bool> loops = {};
    };
    /// Plays the clip from its start, applies the first pose at once and clears the queue. Returns false and changes
    /// nothing if the clip is missing or the player is disabled.
    bool Play(Ref<AnimationClip> newClip, Manner manner);
    bool Play(Ref<AnimationClip> newClip) { return Play(newClip, {}); }
    /// Plays the clip that is stored under `name` in this player.
    bool Play(std::string_view name, Manner manner) { return Play(Find(name), manner); }
    bool Play(std::string_view name) { return Play(Find(name), {}); }
    /// Plays the default clip.
    void Play() { Play(Find(clip)); }
    /// Plays the clip after the current and all queued clips, or at once if nothing is playing.
    bool Queue(std::string_view name, Manner manner);
    bool Queue(std::string_view name) { return Queue(name, {}); }
    void Stop();

    /// Returns none when there is no such clip.
    Ref<AnimationClip> Find(std::string_view name) const;
    void SetClip(std::string name, Ref<AnimationClip> newClip) { clips[std::move(name)] = newClip; }
    void SetDefault(std::string name) { clip = std::move(name); }

    bool IsPlaying() const { return static_cast<bool>(current.clip); }
    /// Returns none when nothing plays.
    Ref<AnimationClip> Playing() const { return current.clip; }
    /// Seconds since the beginning of the clip that plays.
    double Time() const { return current.time; }
    void SetTime(double seconds) { current.time = seconds; }
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = std::max(0.0f, newSpeed); }
    /// Raised when a clip reaches its end without being stopped, after its last events.
    Event<Ref<AnimationClip>> OnEnded;
    /// Raised for every clip event that is passed. Its operation may be a mere name, such as that of a sound.
    Event<const AnimationClip::Event&> OnEvent;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Animate(double seconds) override;
    void Begin(Ref<AnimationClip> newClip, Manner manner);
    void ShowPose();

    std::map<std::string, Ref<AnimationClip>> clips;
    std::string clip;  // the name of the default clip
    bool playOnEnable = true;
    float speed = 1;

    ClipRun current, last;
    float fadeLength = 0, faded = 0;
    std::vector<std::pair<Ref<AnimationClip>, Manner>> queue;
    Pose pose;
    ClipEvents events;
};

}  // namespace Engine
