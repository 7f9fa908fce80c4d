#pragma once

#include "engine/animation/AnimationClip.h"
#include "engine/animation/ClipRun.h"
#include "engine/animation/Pose.h"

namespace Engine {

class SequencePlayer;

/// A time span on a sequence track, with its fade-in and fade-out.
struct SequenceBlock {
    static void Describe(TypeBuilder<SequenceBlock>& type);

    float start = 0, length = 1;    // seconds
    float fadeIn = 0, fadeOut = 0;  // seconds, included in the length

    float End() const { return start + length; }
    /// Returns the weight at `time`: 0 outside the block, 1 between its fades.
    float WeightAt(double time) const;
};

/// One track of a sequence; it drives an object, the camera or sound. Each player has its own copy, so a track may hold
/// playback state.
class SequenceTrack : public Counted {
public:
    static void Describe(TypeBuilder<SequenceTrack>& type);

    /// Returns the key under which players bind this track's target object.
    const std::string& Key() const { return key; }
    virtual float End() const = 0;
    /// Applies the state at `time`. `seconds` is the time since the previous call, or 0 in the first call.
    virtual void Show(SequencePlayer& player, double time, double seconds) = 0;
    /// Called when the player stops, at the end or earlier. Undoes whatever should not outlast the sequence.
    virtual void Leave() {}

private:
    std::string key;
};

/// Plays clips on the object bound to its key, or on the player's object. A block overrides earlier ones and holds its
/// last pose unless it fades out.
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

    std::vector<ClipRun> runs;  // one for each block
    Pose pose;
    ClipEvents events;
};

/// A timeline that animates several objects together, such as a cutscene or a vehicle's trip.
class Sequence final : public Asset {
public:
    static void Describe(TypeBuilder<Sequence>& type);

    const std::vector<Shared<SequenceTrack>>& Tracks() const { return tracks; }
    /// Returns the end time of the longest track, in seconds.
    float Length() const;
    bool Loops() const { return loops; }

private:
    std::vector<Shared<SequenceTrack>> tracks;
    bool loops = false;
};

}  // namespace Engine
