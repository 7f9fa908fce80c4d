#pragma once

#include "engine/animation/StateAnimator.h"
#include "units/walking/UnitPath.h"

namespace Tolvar::SDK {

/// Controls a unit's animation and facing direction. Subclasses implement this for a particular kind of art.
class UnitAppearance : public Component {
public:
    static void Describe(TypeBuilder<UnitAppearance>& type);

    /// Set if the art faces opposite to the usual direction.
    bool IsFlipped = false;

    const Ref<StateAnimator>& Animator() const { return animator; }
    const std::vector<UnitPath::AnimationState>& IdleAnimationStates() const { return idleStates; }

    // Called by the Unit ----------------------------------------------------------------------------------------------

    /// Called when the unit walks towards `position`. `speed` is a multiple of its normal speed.
    virtual void OnMove(Vec3 position, float speed);
    virtual void OnStop();
    virtual void OnPause();
    /// Returns whether the walking animation is on.
    bool IsMoving() const { return isMoving; }
    /// Sets the animator's "speed" parameter, if it has one.
    void SetSpeed(float speed);
    static bool GotState(const StateAnimator& target, HashedName state) { return target.HasState(state); }

    // Facing and animation --------------------------------------------------------------------------------------------

    virtual bool Reverted() const = 0;
    virtual void SetReverted(bool reverted) = 0;
    virtual void TurnToward(Vec3 position) = 0;
    void TurnToPlayer();
    /// Plays the animation `state`. With `forced`, restarts it if it is already playing.
    virtual void TriggerState(HashedName state, bool forced = false);

    /// The length of the current animation in seconds, or 0 without an animator.
    float CurrentAnimationTime() const;
    float CurrentAnimationTimeLeft() const;
    /// Waits until the animation that is playing in the next frame ends or completes one loop.
    RoutineRef<> WaitForAnim();
    /// Waits until a different animation starts.
    RoutineRef<> WaitForNextAnim();

    void OnFilled() override;
    void OnCreate() override;
    void OnEnable() override { StartRandomUpdater(); }
    void OnDisable() override { isMoving = false; }

    // Figures displayed in windows ------------------------------------------------------------------------------------

    /// Cycles through the figure's idle states while `owner` is enabled, starting with `first` if it is given. A figure
    /// without idle states only plays `first`.
    static void StartAnimationLoop(const Ref<UnitAppearance>& figure, Component& owner, RoutineRef<>& loop,
                                   const StringHashed& first, float fadeSeconds);
    static void StartSingleAnimationLoop(const Ref<UnitAppearance>& figure, Component& owner, RoutineRef<>& loop,
                                         const StringHashed& state, float fadeSeconds);

protected:
    bool IsAnimatorReady() const { return animator && animator->Machine(); }
    /// Returns the object that is mirrored: `scalingNode` if set, otherwise this component's object.
    SceneObject& ScalingNode() const;

private:
    void StartRandomUpdater();
    Routine<> UpdateRandom();
    static Routine<> WaitForOtherState(Ref<StateAnimator> animator);

    Ref<StateAnimator> animator;  // Defaults to the first animator on this object or its descendants.
    Ref<SceneObject> scalingNode;
    bool callWithTriggers = false;  // Enter states through triggers of the same name.
    std::vector<UnitPath::AnimationState> idleStates;
    std::vector<StringHashed> idleNames;  // Shorthand for `idleStates`; emptied once it has been converted.
    StringHashed pauseState;

    bool isMoving = false;
    RoutineRef<> randomUpdater;
};

/// The size and orientation of a figure when it is displayed in a window.
class UnitAppearanceConfig final : public Component {
public:
    static void Describe(TypeBuilder<UnitAppearanceConfig>& type);

    float Height = 1;  // In UI units.
    bool IsInvertedHorizontal = false;
};

}  // namespace Tolvar::SDK
