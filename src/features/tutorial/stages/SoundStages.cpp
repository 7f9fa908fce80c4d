/*
 * Starts music or a sound, or mutes the sound effects, and completes within the same Begin call,
 * so a lesson doesn't wait for playback. No stage here registers anything to undo its change when
 * the root's run ends.
 */
#include "tutorial/stages/SoundStages.h"

#include "presentation/sound/Sound.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

void TutorialActionChangeMusic::Describe(TypeBuilder<TutorialActionChangeMusic>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/ChangeMusic")
        .Field("musicName", &TutorialActionChangeMusic::musicName);
}

void TutorialActionChangeMusic::Begin() {
    SoundManager::ChangeMusic(musicName);
    Complete();
}

void TutorialActionPlaySound::Describe(TypeBuilder<TutorialActionPlaySound>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/PlaySound")
        .Field("SoundName", &TutorialActionPlaySound::SoundName);
}

void TutorialActionPlaySound::Begin() {
    Sound::Play(SoundName);
    Complete();
}

void TutorialActionSFX::Describe(TypeBuilder<TutorialActionSFX>& type) {
    type.Base<TutorialAction>()
        .Constant("Name", "Misc/SFX")
        .Field("MuteSFX", &TutorialActionSFX::MuteSFX)
        .Field("Sound", &TutorialActionSFX::Sound);
}

void TutorialActionSFX::Begin() {
    SoundManager::ForceMute(MuteSFX);
    // The mute is lifted above before this plays. An empty `Sound` changes just the mute. The
    // `SDK::` is needed because the member `Sound` hides the class.
    if (!MuteSFX && !Sound.empty()) SDK::Sound::Play(Sound);
    Complete();
}

}  // namespace Tolvar::SDK
