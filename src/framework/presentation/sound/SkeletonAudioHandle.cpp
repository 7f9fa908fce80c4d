/*
 * Listens to a clip player while enabled and hands its events to a playback handle, which asks
 * AudioController for the sound.
 */
#include "presentation/sound/SkeletonAudioHandle.h"

#include "core/runtime/AudioController.h"

namespace Tolvar::SDK {

void DatabasePlaybackHandle::Play(const AnimationClip::Event& event) const {
    // The audio path just decides whether to play; the id that is sent is the operation.
    if (!event.audioPath.empty()) AudioController::Play(event.operation, event.volume);
}

void ClipPlayableHandle::Describe(TypeBuilder<ClipPlayableHandle>& type) {
    type.Field("clips", &ClipPlayableHandle::clips).Field("MaxInstanceCount", &ClipPlayableHandle::MaxInstanceCount);
}

void ClipPlayableHandle::Play(const AnimationClip::Event& event) const { AudioController::Play(event.operation); }

void SkeletonAudioHandle::Describe(TypeBuilder<SkeletonAudioHandle>& type) {
    type.Base<Component>()
        .Field("skeletonAnimation", &SkeletonAudioHandle::skeletonAnimation)
        .Field("playbackHandle", &SkeletonAudioHandle::playbackHandle);
}

void SkeletonAudioHandle::OnEnable() {
    if (const Ref<ClipPlayer> player = SkeletonStates())
        player->OnEvent.Add<&SkeletonAudioHandle::OnAnimationEvent>(this);
}

// The player is looked up again here, so it must be the same as in OnEnable, or the handler stays
// registered with the earlier one.
void SkeletonAudioHandle::OnDisable() {
    if (const Ref<ClipPlayer> player = SkeletonStates())
        player->OnEvent.Remove<&SkeletonAudioHandle::OnAnimationEvent>(this);
}

void SkeletonAudioHandle::OnAnimationEvent(const AnimationClip::Event& event) {
    // Without a handle, events are ignored.
    if (playbackHandle) playbackHandle->Play(event);
}

}  // namespace Tolvar::SDK
