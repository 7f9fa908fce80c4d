/*
 * Feeds the values filled in from content to a voice, forwards play and stop to it, and keeps its
 * position equal to that of the scene object.
 */
#include "engine/sound/SoundSource.h"

#include "engine/scene/SceneObject.h"

namespace Engine {

void SoundSource::Describe(TypeBuilder<SoundSource>& type) {
    type.Name("SoundSource")
        .Base<Component>()
        .Field("clip", &SoundSource::clip)
        .Field("playOnEnable", &SoundSource::playOnEnable)
        .Field("sound", &SoundSource::settings)
        .Field("group", &SoundSource::group)
        .Operation("Play", &SoundSource::Play)
        .Operation("Stop", &SoundSource::Stop);
}

void SoundSource::OnFilled() {
    static_cast<VoiceSettings&>(voice) = settings;
    // The assignment above also copied the group of `settings`, which no described field fills, so
    // the group must be set after it.
    voice.group = group;
    voice.SetClip(clip);
}

void SoundSource::Play() {
    voice.position = GetObject().Position();
    voice.Play();
}

void SoundSource::OnEnable() {
    if (playOnEnable) Play();
}

void SoundSource::OnViewUpdate() { voice.position = GetObject().Position(); }

}  // namespace Engine
