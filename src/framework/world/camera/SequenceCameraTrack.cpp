/*
 * Drives the game camera from a sequence: for the current time, it looks up the scene camera bound
 * to a clip and passes it to SyncCamera with the clip's weight. Clips without a bound camera are
 * skipped, and overlapping clips act one after another.
 */
#include "world/camera/SequenceCameraTrack.h"

#include <algorithm>

#include "engine/animation/SequencePlayer.h"
#include "engine/drawing/Camera.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void SequenceCameraClip::Describe(TypeBuilder<SequenceCameraClip>& type) {
    type.Base<SequenceBlock>().Field("TargetCamera", &SequenceCameraClip::TargetCamera);
}

void SequenceCameraTrack::Describe(TypeBuilder<SequenceCameraTrack>& type) {
    type.Name("Tolvar.SDK.SequenceCameraTrack").Base<SequenceTrack>().Field("blocks", &SequenceCameraTrack::blocks);
}

float SequenceCameraTrack::End() const {
    const auto last = std::ranges::max_element(blocks, {}, &SequenceBlock::End);
    return last != blocks.end() ? last->End() : 0;
}

void SequenceCameraTrack::Show(SequencePlayer& player, double time, double) {
    if (!GameCamera::Instance()) return;
    for (const SequenceCameraClip& clip : blocks) {
        // The start is exclusive and the end inclusive, so with clips from 0 to 2 and 2 to 4, time
        // 2 belongs to the first alone.
        if (time <= clip.start || time > clip.End() || !player.Binding(clip.TargetCamera)) continue;
        const SceneObject* const object = player.ObjectOf(clip.TargetCamera);
        const Ref<Camera> target = object != nullptr ? object->Find<Camera>() : nullptr;
        if (!target) continue;
        GameCamera::Instance()->SyncCamera(*target, clip.WeightAt(time), GameCamera::FinalizeZoom::No);
    }
}

}  // namespace Tolvar::SDK
