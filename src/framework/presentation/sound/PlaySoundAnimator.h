#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class SoundClip;
class SoundSource;
}  // namespace Engine

namespace Tolvar::SDK {

/// Lets animation events play sounds at its object's position.
class PlaySoundAnimator final : public Component {
public:
    static void Describe(TypeBuilder<PlaySoundAnimator>& type);

    void Play(std::string_view audioID);
    /// Plays a clip that has no sound record.
    void PlayClip(const SoundClip* clip);
    /// Plays a clip and fades out the previous one.
    void PlayClipInstance(const SoundClip* clip);
};

/// Lets animation events play clips through a SoundSource.
class PlaySoundAnimatorDirect final : public Component {
public:
    static void Describe(TypeBuilder<PlaySoundAnimatorDirect>& type);

    void Play(const SoundClip* clip);

private:
    Ref<SoundSource> source;
};

}  // namespace Tolvar::SDK
