#pragma once

#include <map>
#include <vector>

#include "engine/animation/Animated.h"
#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"
#include "engine/events/Event.h"

namespace Engine {

/// Plays single clips on its object, one after the other or fading into each other. What a clip has changed stays so
/// after its end.
class ClipPlayer final : public Animated {
public:
    static void Describe(TypeBuilder<ClipPlayer>& type);

    ClipPlayer() : Animated(Turn::Clips) {}

    /// How a clip is to be played: the one before it fades out over so many seconds, and it loops as it says itself
    /// unless this says otherwise.
    struct Manner {
        float fade = 0;
        std::optional<bool> loops = {};
    };
    /// From its beginning, which shows at once. What was queued is forgotten. False, and nothing changes, without such
    /// a clip or while the player is off.
    bool Play(Ref<AnimationClip> newClip, Manner manner);
    bool Play(Ref<AnimationClip> newClip) { return Play(newClip, {}); }
    /// By the name that the clip has here.
    bool Play(std::string_view name, Manner manner) { return Play(Find(name), manner); }
    bool Play(std::string_view name) { return Play(Find(name), {}); }
    /// The default clip.
    void Play() { Play(Find(clip)); }
    /// When the present clip has ended and nothing else is queued before it; at once if none plays.
    bool Queue(std::string_view name, Manner manner);
    bool Queue(std::string_view name) { return Queue(name, {}); }
    void Stop();

    /// None when there is no such clip.
    Ref<AnimationClip> Find(std::string_view name) const;
    void SetClip(std::string name, Ref<AnimationClip> newClip) { clips[std::move(name)] = newClip; }
    void SetDefault(std::string name) { clip = std::move(name); }

    bool IsPlaying() const { return static_cast<bool>(current.clip); }
    /// None when nothing plays.
    Ref<AnimationClip> Playing() const { return current.clip; }
    /// Seconds since the beginning of the clip that plays.
    double Time() const { return current.time; }
    void SetTime(double seconds) { current.time = seconds; }
    float Speed() const { return speed; }
    void SetSpeed(float newSpeed) { speed = std::max(0.0f, newSpeed); }
    /// With a clip that has come to its end by itself, after its last events.
    Event<Ref<AnimationClip>> OnEnded;
    /// With each event that a clip comes past: its operation may be just a name, of a sound for instance.
    Event<const AnimationClip::Event&> OnEvent;

    void OnEnable() override;
    void OnDisable() override;

private:
    void Animate(double seconds) override;
    void Begin(Ref<AnimationClip> newClip, Manner manner);
    void ShowPose();

    std::map<std::string, Ref<AnimationClip>> clips;
    std::string clip;  // the default one
    bool playOnEnable = true;
    float speed = 1;

    ClipRun current, last;
    float fadeLength = 0, faded = 0;
    std::vector<std::pair<Ref<AnimationClip>, Manner>> queue;
    Pose pose;
    ClipEvents events;
};

}  // namespace Engine
