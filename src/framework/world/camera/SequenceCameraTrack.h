#pragma once

#include "core/Core.h"
#include "engine/animation/Sequence.h"

namespace Tolvar::SDK {

/// A stretch of a sequence during which the game camera moves to a camera of the scene.
struct SequenceCameraClip : SequenceBlock {
    static void Describe(TypeBuilder<SequenceCameraClip>& type);

    /// The key under which the `SequencePlayer` binds that camera.
    std::string TargetCamera;
};

/// Blends the game camera towards the cameras of its clips. In each frame it covers the clip's weight of the remaining
/// way. Afterwards the game camera stays where the sequence has left it.
class SequenceCameraTrack final : public SequenceTrack {
public:
    static void Describe(TypeBuilder<SequenceCameraTrack>& type);

    float End() const override;
    void Show(SequencePlayer& player, double time, double seconds) override;

private:
    std::vector<SequenceCameraClip> blocks;
};

}  // namespace Tolvar::SDK
