/*
 * Steps a tween once per frame in a routine until the step function for the current direction
 * reports the end, then raises onFinished.
 */
#include "presentation/tweeners/Tweener.h"

namespace Tolvar::SDK {

void Tweener::Describe(TypeBuilder<Tweener>& type) {
    type.Name("Tolvar.SDK.Tweener")
        .Base<Component>()
        .Operation("PlayForward", &Tweener::PlayForward)
        .Operation("PlayReverse", &Tweener::PlayReverse);
}

void Tweener::Play(bool forward) {
    isForward = forward;
    // A running routine reads isForward before each step, so a change of direction needs no
    // restart.
    if (done()) run = Start(TweenRoutine());
}

void Tweener::Stop() {
    run.Stop();
    run = {};
}

void Tweener::ResetToBeginning() {
    isForward = false;
    Stop();
}

void Tweener::SetToFinished() {
    isForward = true;
    Stop();
}

Routine<> Tweener::TweenRoutine() {
    // The first step waits for the end of the frame in which the run was started.
    co_await EndOfFrame();
    while (!(isForward ? TweenForward() : TweenReverse())) co_await Frame();
    run = {};  // so that a handler can start the next one
    onFinished.Raise(isForward);
}

}  // namespace Tolvar::SDK
