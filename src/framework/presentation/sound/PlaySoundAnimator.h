#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class SoundClip;
class SoundSource;
}  // namespace Engine

namespace Tolvar::SDK {

/// Plays what the events of an animation ask for, at the place of its object.
class PlaySoundAnimator final : public Component {
public:
    static void Describe(TypeBuilder<PlaySoundAnimator>& type);

    void Play(std::string_view audioID);
    /// Without a record.
    void PlayClip(const SoundClip* clip);
    /// The one before fades out.
    void PlayClipInstance(const SoundClip* clip);
};

/// The same through a source of its own.
class PlaySoundAnimatorDirect final : public Component {
public:
    static void Describe(TypeBuilder<PlaySoundAnimatorDirect>& type);

    void Play(const SoundClip* clip);

private:
    Ref<SoundSource> source;
};

}  // namespace Tolvar::SDK
