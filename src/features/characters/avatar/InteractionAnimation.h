#pragma once

#include <functional>

#include "characters/avatar/InteractionHandle.h"

namespace Tolvar::SDK {

class EntityAvatarView;

/// The script of one interaction: a routine before, an action and a routine after. Each of them may be empty.
class InteractionAnimation final : public Counted {
public:
    using AnimationRoutineDelegate = std::function<Routine<>(EntityAvatarView&)>;
    /// The argument is true if the interaction was cancelled.
    using AnimationActionDelegate = std::function<void(bool)>;

    InteractionAnimation(AnimationRoutineDelegate beforeStep, AnimationActionDelegate actionStep,
                         AnimationRoutineDelegate afterStep = {})
        : before(std::move(beforeStep)), after(std::move(afterStep)), action(std::move(actionStep)) {}

    /// Raised once when the script ends, with whether it was cancelled.
    Event<bool> OnStop;
    /// If there are listeners, one of them must return true to permit a cancel.
    Event<bool()> TryCancel;

    InteractionTarget Target;

    /// Returns the routine that plays the script on `host`. It ends when the script does, for whatever reason.
    Routine<> GetAnimationRoutine(Ref<EntityAvatarView> host);
    /// Ends the script now. The action runs if it hasn't yet.
    void Stop();
    /// Like Stop, but the action is told of the cancel. Returns false, changing nothing, if TryCancel refuses.
    bool Cancel();

private:
    Routine<> RunStep(AnimationRoutineDelegate step);
    void RunAction();

    AnimationRoutineDelegate before, after;
    AnimationActionDelegate action;
    Ref<EntityAvatarView> view;
    RoutineRef<> animRoutine;
    bool isCancelled = false, isStopped = false;
};

}  // namespace Tolvar::SDK
