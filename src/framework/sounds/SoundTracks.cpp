/*
 * Lets an animation sequence control sound in two ways. The music track works out a volume from
 * its blocks each time it is shown and applies it to the music objects playing at that moment,
 * then puts it back to 1 on leaving. The effects track keeps no state: it compares each block's
 * start with the time step just covered and fires those that fall inside it.
 */
#include "sounds/SoundTracks.h"

#include "engine/animation/SequencePlayer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundClip.h"
#include "presentation/sound/AudioObject.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

namespace {

void SetMusicVolume(float volume) {
    for (const Ref<AudioObject>& playing : SoundManager::GetCurrentMusic()) playing->SetVolume(volume);
}

}  // namespace

// Music ---------------------------------------------------------------------------------------------------------------

void TimelineBGMVolumeTrack::Block::Describe(TypeBuilder<Block>& type) {
    type.Base<SequenceBlock>().Field("Volume", &Block::Volume);
}

void TimelineBGMVolumeTrack::Describe(TypeBuilder<TimelineBGMVolumeTrack>& type) {
    type.Name("Tolvar.SDK.TimelineBGMVolumeTrack")
        .Base<SequenceTrack>()
        .Field("blocks", &TimelineBGMVolumeTrack::blocks);
}

float TimelineBGMVolumeTrack::End() const {
    float end = 0;
    for (const Block& block : blocks) end = std::max(end, block.End());
    return end;
}

// Blends the blocks with the normal volume of 1. Outside the blocks both sums are 0 and the result
// is 1; a single block with Volume 0.3 at full weight gives (0.3 - 1) * 1 + 1 = 0.3.
void TimelineBGMVolumeTrack::Show(SequencePlayer&, double time, double) {
    float sum = 0, weights = 0;
    for (const Block& block : blocks) {
        const float weight = block.WeightAt(time);
        sum += weight * block.Volume;
        weights += weight;
    }
    SetMusicVolume((sum - 1) * std::min(weights, 1.0f) + 1);
}

void TimelineBGMVolumeTrack::Leave() { SetMusicVolume(1); }

// Effects -------------------------------------------------------------------------------------------------------------

void AudioFXTrack::Block::Describe(TypeBuilder<Block>& type) {
    type.Base<SequenceBlock>()
        .Field("Sound", &Block::Sound)
        .Field("Position", &Block::Position)
        .Field("Volume", &Block::Volume);
}

void AudioFXTrack::Describe(TypeBuilder<AudioFXTrack>& type) {
    type.Name("Tolvar.SDK.AudioFXTrack").Base<SequenceTrack>().Field("blocks", &AudioFXTrack::blocks);
}

float AudioFXTrack::End() const {
    float end = 0;
    for (const Block& block : blocks) {
        // The first clip decides the length, and a block without one counts as 1 second. A start
        // of 4 with a clip of 2.5 seconds ends at 6.5.
        const bool gotClip = block.Sound && !block.Sound->SubItems().empty() && block.Sound->SubItems().front().clip;
        const double length = gotClip ? block.Sound->SubItems().front().clip->Length() : 1;
        end = std::max(end, block.start + static_cast<float>(length));
    }
    return end;
}

void AudioFXTrack::Show(SequencePlayer& player, double time, double seconds) {
    // A block plays if its start lies after `before` and not after `time`, so adjoining steps
    // don't play it twice. With a step of 0, `before` is -1, which lets a block that starts at 0
    // play in a call at time 0.
    const double before = seconds == 0 ? -1 : time - seconds;
    for (const Block& block : blocks) {
        if (!block.Sound || block.start <= before || block.start > time) continue;
        const SceneObject* object = player.ObjectOf(Key());
        if (object == nullptr) {
            block.Sound->Play({.volume = block.Volume});
            continue;
        }
        Vec3 offset = block.Position;
        if (object->LocalScale().x <= 0) offset.x = -offset.x;
        block.Sound->Play({.volume = block.Volume, .position = object->Position() + offset});
    }
}

}  // namespace Tolvar::SDK
