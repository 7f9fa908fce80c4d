/*
 * Starts a sound when the action executes, then either ends at once or, with `wait` set, checks
 * the sound on each update until it stops.
 */
#include "sounds/SoundPlay.h"

#include "engine/scene/SceneObject.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/sound/Sound.h"

namespace Tolvar::SDK {

void SoundPlay::Describe(TypeBuilder<SoundPlay>& type) {
    type.Base<ActionTask>().Field("Sound", &SoundPlay::soundId).Field("Wait", &SoundPlay::wait);
}

std::string SoundPlay::Info() const {
    // A bound parameter takes its value from elsewhere, so its source is shown instead of a
    // record.
    if (soundId.IsBound()) return "Play " + soundId.Source();
    const Ref<Sound> sound = Sound::GetAudioItem(soundId.Get());
    return "Play " + (sound ? sound->Name() : std::to_string(soundId.Get()));
}

void SoundPlay::OnExecute() {
    const Ref<Sound> sound = Sound::GetAudioItem(soundId.Get());
    const Ref<SceneObject> agent = Agent();
    audioPlaying = sound ? sound->Play({.position = agent ? agent->Position() : Vec3()}) : nullptr;
    // With no sound to wait for, `wait` has no effect.
    if (!wait || !audioPlaying) EndAction(true);
}

void SoundPlay::OnUpdate() {
    if (!audioPlaying || !audioPlaying->IsPlaying()) EndAction(true);
}

}  // namespace Tolvar::SDK
