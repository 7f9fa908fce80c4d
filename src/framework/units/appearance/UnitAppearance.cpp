/*
 * Drives the state animator of a unit while it walks, stops and idles, and runs the animation
 * loops of figures in windows. `OnMove` and `OnStop` flip `isMoving` and pass through
 * `TriggerState`, which either sets a trigger or plays the state directly. While the unit is not
 * walking, a routine feeds the state machine a new random number every second. The window loops
 * are static and run on the component that displays the figure, so they work even if the figure's
 * own `UnitAppearance` is disabled.
 */
#include "units/appearance/UnitAppearance.h"

#include "core/extensions/ExAnimator.h"
#include "engine/chance/Random.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void UnitAppearance::Describe(TypeBuilder<UnitAppearance>& type) {
    type.Name("Tolvar.SDK.World.UnitAppearance")
        .Base<Component>()
        .Field("Animator", &UnitAppearance::animator)
        .Field("ScalingNode", &UnitAppearance::scalingNode)
        .Field("CallWithTriggers", &UnitAppearance::callWithTriggers)
        .Field("_idleAnimationStates", &UnitAppearance::idleStates)
        .Field("idleAnimationStates", &UnitAppearance::idleNames)
        .Field("OnPauseAnimation", &UnitAppearance::pauseState)
        .Field("IsFlipped", &UnitAppearance::IsFlipped);
}

void UnitAppearance::OnFilled() {
    // Converted names follow the states that were given in full and keep the default duration
    // offset. Clearing the list afterwards prevents a second conversion from adding them twice.
    for (StringHashed& name : idleNames) idleStates.push_back({.name = std::move(name)});
    idleNames.clear();
}

void UnitAppearance::OnCreate() {
    if (!animator) animator = GetObject().FindBelow<StateAnimator>(Search::All);
    // Puts the unit into an idle state from the start, which needs the animator found above.
    OnStop();
}

SceneObject& UnitAppearance::ScalingNode() const { return scalingNode ? *scalingNode : GetObject(); }

// Walking -------------------------------------------------------------------------------------------------------------

void UnitAppearance::OnMove(Vec3, float speed) {
    if (!IsAnimatorReady()) return;
    // The walking state is entered once per walk, and later calls only adjust the speed. If the
    // animator isn't ready, `isMoving` stays false and the next call tries again.
    if (!isMoving) {
        isMoving = true;
        TriggerState("Move");
    }
    // A speed of 0.05 becomes 0.1 and a speed of 4 becomes 2.5, so the steps neither freeze nor
    // race.
    SetSpeed(Clamp(speed, 0.1f, 2.5f));
}

void UnitAppearance::SetSpeed(float speed) {
    if (IsAnimatorReady()) animator->SetFloat("speed", speed);
}

void UnitAppearance::OnStop() {
    isMoving = false;
    if (!IsAnimatorReady()) return;
    // A "Move" trigger that is still pending would send the unit back to walking after it has
    // stopped.
    if (callWithTriggers) animator->ResetTrigger("Move");
    if (idleStates.empty()) return;
    StartRandomUpdater();
    TriggerState(Random::Shared().Pick(idleStates).name.Hash(), true);
}

void UnitAppearance::OnPause() {
    if (pauseState.IsDefined() && animator) animator->Play(pauseState.Hash());
}

// With triggers, a state that is already shown is left alone unless `forced` restarts it. During a
// fade the target of the fade counts as shown: asking for "Move" while fading into it sets no
// second trigger.
void UnitAppearance::TriggerState(HashedName state, bool forced) {
    constexpr float Begun = 0.04f;  // seconds
    if (!IsAnimatorReady()) return;
    if (callWithTriggers) {
        // A trigger that no transition consumes would stay set and fire unexpectedly later.
        const StateAnimator::StateInfo shown = animator->IsFading() ? animator->Next() : animator->Current();
        if (shown.hash != state.hash) {
            animator->SetTrigger(state);
        } else if (forced) {
            animator->PlayFrom(state, 0, 0);
        }
    } else if (forced) {
        animator->PlayFrom(state, Begun, 0);
    } else {
        animator->Play(state, 0);
    }
}

// Uses a fixed point one unit away along each axis; no player's position is read.
void UnitAppearance::TurnToPlayer() { TurnToward(GetObject().Position() + Vec3{1, 1, 1}); }

/// State machines use the "random" parameter to choose the next idle animation.
void UnitAppearance::StartRandomUpdater() {
    // `OnEnable` and `OnStop` both come here, so a running updater must not be started twice.
    if (!IsAnimatorReady() || randomUpdater.IsRunning() || !animator->HasParameter("random")) return;
    randomUpdater = Start(UpdateRandom());
}

// The first number is set at once. `isMoving` is checked only after the wait, so a walk that
// starts and ends within that second doesn't end the routine.
Routine<> UnitAppearance::UpdateRandom() {
    do {
        animator->SetFloat("random", Random::Shared().Unit());
        co_await Seconds(1);
    } while (!isMoving);
}

// Times ---------------------------------------------------------------------------------------------------------------

float UnitAppearance::CurrentAnimationTime() const { return animator ? ExAnimator::StateLength(*animator) : 0; }

float UnitAppearance::CurrentAnimationTimeLeft() const { return animator ? ExAnimator::StateTimeLeft(*animator) : 0; }

RoutineRef<> UnitAppearance::WaitForAnim() { return Start(ExAnimator::WaitForAnimationEnd(animator)); }

RoutineRef<> UnitAppearance::WaitForNextAnim() { return Start(WaitForOtherState(animator)); }

Routine<> UnitAppearance::WaitForOtherState(Ref<StateAnimator> animator) {
    // Compares state hashes, so a restart of the same state does not end the wait. Without an
    // animator the routine ends immediately.
    const int32_t state = animator ? animator->Current().hash : 0;
    while (animator && animator->Current().hash == state) co_await Frame();
}

// Figures displayed in windows ----------------------------------------------------------------------------------------

namespace {

// The parameters are taken by value because the routine outlives the call that starts it. `states`
// must not be empty; both callers see to that.
Routine<> LoopStates(Ref<StateAnimator> animator, std::vector<UnitPath::AnimationState> states, StringHashed first,
                     float fadeSeconds) {
    // The extra time for the state started last, added to its remaining time. With 1.5 seconds
    // left and an offset of 0.5, the next state starts after 2 seconds.
    float longer = 0;
    // Without a `first` state, even the first pass waits for the state that is already playing to
    // end.
    for (bool isFirst = first.IsDefined(); animator; isFirst = false) {
        while (!animator->GetObject().IsActiveInScene()) co_await Frame();
        if (!isFirst) {
            // Gives the animator a frame to take up the fade before its remaining time is read.
            co_await Frame();
            co_await Seconds(longer + ExAnimator::StateTimeLeft(*animator));
        }
        // If the animator lacks the requested state, a random one from `states` starts right away
        // instead.
        const bool playsFirst = isFirst && animator->HasState(first.Hash());
        const UnitPath::AnimationState& next = Random::Shared().Pick(states);
        animator->Fade(playsFirst ? first.Hash() : next.name.Hash(), fadeSeconds);
        longer = playsFirst ? 0 : next.durationOffset;
    }
}

}  // namespace

void UnitAppearance::StartAnimationLoop(const Ref<UnitAppearance>& figure, Component& owner, RoutineRef<>& loop,
                                        const StringHashed& first, float fadeSeconds) {
    // Stopped in every case, even if no new loop follows, so an old loop can't override what is
    // played below.
    loop.Stop();
    if (figure && !figure->idleStates.empty()) {
        if (figure->animator) {
            owner.Restart(loop, LoopStates(figure->animator, figure->idleStates, first, fadeSeconds));
        }
    } else if (const Ref<StateAnimator> animator = owner.GetObject().FindBelow<StateAnimator>();
               animator && first.IsDefined()) {
        // Nothing repeats here: the state is entered once and the state machine does the rest.
        animator->Fade(first.Hash(), fadeSeconds);
    }
}

void UnitAppearance::StartSingleAnimationLoop(const Ref<UnitAppearance>& figure, Component& owner, RoutineRef<>& loop,
                                              const StringHashed& state, float fadeSeconds) {
    loop.Stop();
    const Ref<StateAnimator> animator =
        figure && figure->animator ? figure->animator : owner.GetObject().FindBelow<StateAnimator>();
    // An unknown state leaves the animator as it is, but the previous loop has already ended.
    if (!state.IsDefined() || !animator || !animator->HasState(state.Hash())) return;
    // As both the first and the sole choice, the state starts at once and is entered again each
    // time it ends.
    owner.Restart(loop, LoopStates(animator, {{.name = state}}, state, fadeSeconds));
}

void UnitAppearanceConfig::Describe(TypeBuilder<UnitAppearanceConfig>& type) {
    type.Name("Tolvar.SDK.World.UnitAppearanceConfig")
        .Base<Component>()
        .Field("Height", &UnitAppearanceConfig::Height)
        .Field("IsInvertedHorizontal", &UnitAppearanceConfig::IsInvertedHorizontal);
}

}  // namespace Tolvar::SDK
