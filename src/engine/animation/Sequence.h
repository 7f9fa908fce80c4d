#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"

namespace Engine {

class SequencePlayer;

/// From when to when something happens in a sequence, and how it comes and goes.
struct SequenceBlock {
    static void Describe(TypeBuilder<SequenceBlock>& type);

    float start = 0, length = 1;    // seconds
    float fadeIn = 0, fadeOut = 0;  // seconds within these

    float End() const { return start + length; }
    /// 0 outside, 1 where it counts in full.
    float WeightAt(double time) const;
};

/// One line of a sequence: it moves an object, the camera or the sound, by blocks of a kind of its own. Each player has
/// a copy for itself, so a track may keep what it needs while it plays.
class SequenceTrack : public Counted {
public:
    static void Describe(TypeBuilder<SequenceTrack>& type);

    /// Under which players bind the object that the track is about.
    const std::string& Key() const { return key; }
    virtual float End() const = 0;
    /// Brings everything to this moment, so many seconds after the one shown before: 0 at the beginning.
    virtual void Show(SequencePlayer& player, double time, double seconds) = 0;
    /// The player stopped, at the end or before: what should not outlast the sequence goes back.
    virtual void Leave() {}

private:
    std::string key;
};

/// Plays clips on the object of its key, or on that of the player. A block covers the ones before it, and stays as it
/// is at its end unless it fades out.
class ClipTrack final : public SequenceTrack {
public:
    struct Block : SequenceBlock {
        static void Describe(TypeBuilder<Block>& type);

        Ref<AnimationClip> clip;
    };

    static void Describe(TypeBuilder<ClipTrack>& type);

    float End() const override;
    void Show(SequencePlayer& player, double time, double seconds) override;

private:
    std::vector<Block> blocks;

    std::vector<ClipRun> runs;  // of the blocks
    Pose pose;
    ClipEvents events;
};

/// A scene played by several at a time: a cutscene, the way of a vehicle.
class Sequence final : public Asset {
public:
    static void Describe(TypeBuilder<Sequence>& type);

    const std::vector<Shared<SequenceTrack>>& Tracks() const { return tracks; }
    /// In seconds, to the end of the last track.
    float Length() const;
    bool Loops() const { return loops; }

private:
    std::vector<Shared<SequenceTrack>> tracks;
    bool loops = false;
};

}  // namespace Engine
