#include "presentation/sound/PlaySoundOnStart.h"

#include "engine/scene/SceneObject.h"
#include "presentation/sound/AudioObject.h"

namespace Tolvar::SDK {

void PlaySoundOnStart::Describe(TypeBuilder<PlaySoundOnStart>& type) {
    type.Name("Tolvar.SDK.PlaySoundOnStart")
        .Base<Component>()
        .Field("audioID", &PlaySoundOnStart::audioID)
        .Field("playOnStart", &PlaySoundOnStart::playOnStart)
        .Field("playOnEnable", &PlaySoundOnStart::playOnEnable)
        .Field("playOnDisable", &PlaySoundOnStart::playOnDisable)
        .Field("stopOnDisable", &PlaySoundOnStart::stopOnDisable)
        .Operation("Play", &PlaySoundOnStart::Play);
}

void PlaySoundOnStart::Play() { sound = Sound::Play(audioID, {.parent = &GetObject()}); }

void PlaySoundOnStart::OnStart() {
    if (playOnStart) Play();
}

void PlaySoundOnStart::OnEnable() {
    if (playOnEnable) Play();
}

// A sound parented to an object that is being deactivated would stop with it.
void PlaySoundOnStart::OnDisable() {
    // The last sound is stopped too, so that a looping one doesn't play on.
    if (playOnDisable) {
        const Ref<AudioObject> last = Sound::Play(audioID, {.position = GetObject().Position()});
        if (stopOnDisable && last) last->Stop(1);
    }
    if (stopOnDisable && sound) {
        sound->GetObject().SetParent(nullptr);
        sound->Stop(1);
    }
    sound = nullptr;
}

void PlayMusicOnStart::Describe(TypeBuilder<PlayMusicOnStart>& type) {
    type.Name("Tolvar.SDK.PlayMusicOnStart").Base<Component>().Field("audioID", &PlayMusicOnStart::audioID);
}

void PlayMusicOnStart::OnStart() { Sound::Play(audioID); }

}  // namespace Tolvar::SDK
