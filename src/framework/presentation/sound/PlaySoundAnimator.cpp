/*
 * Offers play calls to animation events as named operations and passes them on to Sound or to a
 * SoundSource, ignoring null clips.
 */
#include "presentation/sound/PlaySoundAnimator.h"

#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundSource.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

void PlaySoundAnimator::Describe(TypeBuilder<PlaySoundAnimator>& type) {
    type.Name("Tolvar.SDK.PlaySoundAnimator")
        .Base<Component>()
        .Operation("Play", &PlaySoundAnimator::Play)
        .Operation("PlaySound", &PlaySoundAnimator::Play)
        .Operation("PlayClip", &PlaySoundAnimator::PlayClip)
        .Operation("PlayClipInstance", &PlaySoundAnimator::PlayClipInstance);
}

// The position is read once, so the sound stays where it began if the object moves on.
void PlaySoundAnimator::Play(std::string_view audioID) { Sound::Play(audioID, {.position = GetObject().Position()}); }

void PlaySoundAnimator::PlayClip(const SoundClip* clip) {
    if (clip != nullptr) Sound::Play(*clip);
}

// The arguments mean no pitch shift, no minimum interval and at most one instance. An instance of
// the same clip that is still playing fades out over 0.2 seconds.
void PlaySoundAnimator::PlayClipInstance(const SoundClip* clip) {
    if (clip != nullptr) Sound::Play(*clip, 0, 0, 1);
}

void PlaySoundAnimatorDirect::Describe(TypeBuilder<PlaySoundAnimatorDirect>& type) {
    type.Name("Tolvar.SDK.PlaySoundAnimatorDirect")
        .Base<Component>()
        .Field("source", &PlaySoundAnimatorDirect::source)
        .Operation("Play", &PlaySoundAnimatorDirect::Play);
}

void PlaySoundAnimatorDirect::Play(const SoundClip* clip) {
    if (clip != nullptr && source) source->GetVoice().PlayOnce(clip);
}

}  // namespace Tolvar::SDK
