/*
 * Evaluates the timed blocks of a sequence. On each call, a clip track walks its blocks in list
 * order, advances the clip run of every block that has begun, and mixes that clip in with the
 * block's fade weight. The pose is shown and the events are called after the last block. The runs
 * persist between calls and belong to the blocks by index.
 */
#include "engine/animation/Sequence.h"

#include <algorithm>

#include "engine/animation/SequencePlayer.h"
#include "engine/types/FieldTraits.h"

namespace Engine {

void SequenceBlock::Describe(TypeBuilder<SequenceBlock>& type) {
    type.Field("start", &SequenceBlock::start)
        .Field("length", &SequenceBlock::length)
        .Field("fadeIn", &SequenceBlock::fadeIn)
        .Field("fadeOut", &SequenceBlock::fadeOut);
}

float SequenceBlock::WeightAt(double time) const {
    const auto since = static_cast<float>(time - start), left = static_cast<float>(End() - time);
    if (since < 0 || left < 0) return 0;
    // With start 2, length 4, fadeIn 1 and fadeOut 2, time 2.25 gives 0.25 and time 5 gives 0.5. A
    // fade of 0 is never divided by, since neither time is negative here.
    return std::min(since < fadeIn ? since / fadeIn : 1, left < fadeOut ? left / fadeOut : 1);
}

void SequenceTrack::Describe(TypeBuilder<SequenceTrack>& type) { type.Field("key", &SequenceTrack::key); }

void ClipTrack::Block::Describe(TypeBuilder<Block>& type) { type.Base<SequenceBlock>().Field("clip", &Block::clip); }

void ClipTrack::Describe(TypeBuilder<ClipTrack>& type) {
    type.Name("ClipTrack").Base<SequenceTrack>().Field("blocks", &ClipTrack::blocks);
}

float ClipTrack::End() const {
    float end = 0;
    for (const Block& block : blocks) end = std::max(end, block.End());
    return end;
}

void ClipTrack::Show(SequencePlayer& player, double time, double seconds) {
    SceneObject* object = player.ObjectOf(Key());
    if (object == nullptr) return;
    // Zero seconds marks a fresh start, also after a loop, so all clip runs begin again.
    if (seconds == 0 || runs.size() != blocks.size()) runs.assign(blocks.size(), {});
    for (size_t i = 0; i < blocks.size(); ++i) {
        const Block& block = blocks[i];
        // This includes a block that began, or even ended, since the last call, because its events must still fire.
        const double moment = std::min<double>(time, block.End()), now = moment - block.start;
        if (now < 0 || !block.clip) continue;
        ClipRun& run = runs[i];
        run.clip = block.clip;
        // Advancing by the difference keeps the run in step with the block. Once a block has
        // ended, `now` stops growing and its last pose is mixed in again.
        if (run.isFresh || now > run.time) events.Advance(run, now - run.time);
        pose.Mix(*object, *block.clip, run.TimeInClip(), block.WeightAt(moment));
        // Each block is a layer of its own, which lets later blocks override earlier ones.
        pose.EndLayer();
    }
    pose.Show();
    events.Call(*object);
}

void Sequence::Describe(TypeBuilder<Sequence>& type) {
    type.Name("Sequence").Base<Asset>().Field("tracks", &Sequence::tracks).Field("loops", &Sequence::loops);
}

float Sequence::Length() const {
    float length = 0;
    for (const Shared<SequenceTrack>& track : tracks) {
        if (track) length = std::max(length, track->End());
    }
    return length;
}

}  // namespace Engine
