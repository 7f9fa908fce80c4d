#pragma once

#include "core/Core.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundClip.h"

namespace Tolvar::SDK {

/// Turns an animation event into a sound request. The event's operation is the sound's id.
class PlaybackHandle : public Counted {
public:
    virtual void Play(const AnimationClip::Event& event) const = 0;
};

/// Plays the events that have an audio path, at their own volume.
class DatabasePlaybackHandle final : public PlaybackHandle {
public:
    void Play(const AnimationClip::Event& event) const override;
};

/// Plays every event at full volume.
class ClipPlayableHandle final : public PlaybackHandle {
public:
    static void Describe(TypeBuilder<ClipPlayableHandle>& type);

    void Play(const AnimationClip::Event& event) const override;

private:
    // Content may set these, but they have no effect.
    std::vector<Ref<SoundClip>> clips;
    int MaxInstanceCount = 0;
};

/// Plays the sounds that designers have placed in a clip player's animations.
class SkeletonAudioHandle final : public Component {
public:
    static void Describe(TypeBuilder<SkeletonAudioHandle>& type);

    /// Returns the clip player that it listens to. The default is the one on the same object.
    Ref<ClipPlayer> SkeletonStates() const { return skeletonAnimation ? skeletonAnimation : Find<ClipPlayer>(); }

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnAnimationEvent(const AnimationClip::Event& event);

    Ref<ClipPlayer> skeletonAnimation;
    Shared<PlaybackHandle> playbackHandle = MakeShared<DatabasePlaybackHandle>();
};

}  // namespace Tolvar::SDK
