#include "characters/avatar/InteractionAnimation.h"

#include "characters/avatar/EntityAvatarView.h"
#include "engine/log/Log.h"
#include "units/appearance/UnitAppearance.h"

namespace Tolvar::SDK {

Routine<> InteractionAnimation::GetAnimationRoutine(Ref<EntityAvatarView> host) {
    view = host;
    co_await RunStep(before);
    RunAction();
    co_await RunStep(after);
    Stop();
}

Routine<> InteractionAnimation::RunStep(AnimationRoutineDelegate step) {
    if (isStopped || !step || !view) co_return;
    animRoutine = view->Start(step(*view));
    while (!isStopped && animRoutine.IsRunning()) co_await Frame();
    animRoutine.Stop();  // The script may have been stopped before the handle was stored.
}

// An exception must not keep the script from ending, or the avatar would stay busy.
void InteractionAnimation::RunAction() {
    if (const AnimationActionDelegate step = std::exchange(action, {})) Guard(view.Get(), [&] { step(isCancelled); });
}

void InteractionAnimation::Stop() {
    if (std::exchange(isStopped, true)) return;
    if (isCancelled && view && view->Appearance()) view->Appearance()->OnStop();
    RunAction();
    animRoutine.Stop();
    view = nullptr;
    OnStop.RaiseOnce(isCancelled);
}

bool InteractionAnimation::Cancel() {
    if (isStopped) return true;
    if (!TryCancel.AnyOr(true)) return false;
    isCancelled = true;
    Stop();
    return true;
}

}  // namespace Tolvar::SDK
