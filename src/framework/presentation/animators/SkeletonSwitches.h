#pragma once

#include "engine/animation/ClipPlayer.h"
#include "presentation/modes/SwitchData.h"

namespace Tolvar::SDK {

/// An animation to play on a clip player, and optionally another one after it.
class SwitchSkeletonAnimationData final : public Counted {
public:
    static void Describe(TypeBuilder<SwitchSkeletonAnimationData>& type);
    static constexpr std::string_view NoAnimation = "[null]";

    /// Returns the target's clip of that name, or none.
    Ref<AnimationClip> Data() const { return target ? target->Find(animation) : nullptr; }

    Ref<ClipPlayer> target;
    std::string animation{NoAnimation};
    bool loopThisAnimation = false;
    /// Plays when this animation has ended, unless it loops.
    Shared<SwitchSkeletonAnimationData> next;
    bool mixTransition = false;
    float mixTime = 0.25f;
};

/// A mode entry that starts a chain of animations. It cancels what an earlier chain still had to play on its target.
class SwitchSkeletonAnimation final : public ISwitchData {
public:
    using Data = SwitchSkeletonAnimationData;
    static void Describe(TypeBuilder<SwitchSkeletonAnimation>& type);

    static void SetAnimation(const Shared<Data>& step);
    static void Reset();

    void Apply(bool isDefault) override;
    Shared<ISwitchData> GetDefault() override { return MakeShared<SwitchSkeletonAnimation>(); }
    bool Equals(const ISwitchData& other) const override;

private:
    static Routine<> WaitToStartNext(float seconds, Shared<Data> step);
    Ref<ClipPlayer> Target() const { return data ? data->target : nullptr; }

    Shared<Data> data = MakeShared<Data>();
};

/// A mode entry that plays animations one after another. With `loop`, the last one repeats.
class SelectSkeletonAnimation final : public ISwitchData {
public:
    static void Describe(TypeBuilder<SelectSkeletonAnimation>& type);

    void Apply(bool isDefault) override;
    bool Equals(const ISwitchData&) const override { return false; }

private:
    Ref<ClipPlayer> skeletonGraphic;
    std::vector<std::string> animationName;
    bool loop = false;
};

}  // namespace Tolvar::SDK
