#pragma once

#include "engine/animation/StateAnimator.h"
#include "units/walking/UnitPath.h"

namespace Tolvar::SDK {

/// How someone who walks about looks while doing so: which animation plays, and which way the figure faces. Heirs know
/// how it is drawn.
class UnitAppearance : public Component {
public:
    static void Describe(TypeBuilder<UnitAppearance>& type);

    /// The art faces the other way than usual.
    bool IsFlipped = false;

    const Ref<StateAnimator>& Animator() const { return animator; }
    const std::vector<UnitPath::AnimationState>& IdleAnimationStates() const { return idleStates; }

    // What the walker tells -------------------------------------------------------------------------------------------

    /// It walks there, at so many times its usual speed.
    virtual void OnMove(Vec3 position, float speed);
    virtual void OnStop();
    virtual void OnPause();

    // What the game asks for ------------------------------------------------------------------------------------------

    virtual bool Reverted() const = 0;
    virtual void SetReverted(bool reverted) = 0;
    virtual void TurnToward(Vec3 position) = 0;
    void TurnToPlayer();
    /// A forced one begins anew when it plays already.
    virtual void TriggerState(HashedName state, bool forced = false);

    /// In seconds; 0 without an animator.
    float CurrentAnimationTime() const;
    float CurrentAnimationTimeLeft() const;
    /// Until the animation that plays in the next frame is over, or once through.
    RoutineRef<> WaitForAnim();
    /// Until another one plays.
    RoutineRef<> WaitForNextAnim();

    void OnFilled() override;
    void OnCreate() override;
    void OnEnable() override { StartRandomUpdater(); }
    void OnDisable() override { isMoving = false; }

    // Figures that a window shows -------------------------------------------------------------------------------------

    /// Goes through the idle states of a figure for as long as the owner is on, and begins with another one if wanted.
    /// A figure without any just plays that.
    static void StartAnimationLoop(const Ref<UnitAppearance>& figure, Component& owner, RoutineRef<>& loop,
                                   const StringHashed& first, float fadeSeconds);
    static void StartSingleAnimationLoop(const Ref<UnitAppearance>& figure, Component& owner, RoutineRef<>& loop,
                                         const StringHashed& state, float fadeSeconds);

protected:
    bool IsAnimatorReady() const { return animator && animator->Machine(); }
    /// What is mirrored: the object itself if nothing else is set.
    SceneObject& ScalingNode() const;

private:
    void StartRandomUpdater();
    Routine<> UpdateRandom();
    static Routine<> WaitForOtherState(Ref<StateAnimator> animator);

    Ref<StateAnimator> animator;  // none in the file: the first one here or below
    Ref<SceneObject> scalingNode;
    bool callWithTriggers = false;  // states begin by a trigger of their name
    std::vector<UnitPath::AnimationState> idleStates;
    std::vector<StringHashed> idleNames;  // the same in short; none is left after filling
    StringHashed pauseState;

    bool isMoving = false;
    RoutineRef<> randomUpdater;
};

/// How large a figure is when a window shows it.
class UnitAppearanceConfig final : public Component {
public:
    static void Describe(TypeBuilder<UnitAppearanceConfig>& type);

    float Height = 1;  // in units of the interface
    bool IsInvertedHorizontal = false;
};

}  // namespace Tolvar::SDK
