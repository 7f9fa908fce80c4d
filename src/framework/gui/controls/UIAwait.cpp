/*
 * Covers a running task with a window that counts the time and can cancel the request. RunAwait
 * accepts one request at a time and starts Await, which closes the window and calls onDone when
 * the task succeeds. OnClose also runs when the player cancels, and hasTask tells the two apart:
 * it is still true only if the request has not completed.
 */
#include "gui/controls/UIAwait.h"

#include "core/runtime/Clocks.h"
#include "engine/animation/Tween.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"

namespace Tolvar::SDK {

void UIAwait::Describe(TypeBuilder<UIAwait>& type) {
    type.Base<WindowBase>()
        .Field("timerText", &UIAwait::timerText)
        .Field("localeTag", &UIAwait::localeTag)
        .Field("delayForCancel", &UIAwait::delayForCancel)
        .Field("cancelButton", &UIAwait::cancelButton)
        .Field("scaleTweener", &UIAwait::scaleTweener);
}

void UIAwait::OnCreate() { GUIController::CallAwait.Add<&UIAwait::RunAwait>(this); }

// The task runs on the scheduler, because closing the window only ends the wait, not the task.
void UIAwait::RunAwait(const GUIController::AwaitRequest& request) {
    if (!request.task || hasTask) return;
    hasTask = true;
    callbackCancel = request.onCancel;
    Open();
    // The new number marks any earlier Await as outdated.
    Delay::Coroutine(Await(request.task, request.onDone, ++taskID));
}

Routine<> UIAwait::Await(GUIController::Task task, Action<> onDone, int64_t id) {
    // If request 1 was cancelled and request 2 is running, the end of task 1 must not close the
    // window of task 2.
    const auto isCurrent = [&] { return !IsDead() && hasTask && taskID == id; };
    try {
        co_await task();
    } catch (...) {
        // If opening was vetoed, the player can't cancel, so the request must end here.
        if (isCurrent() && !IsOpened()) OnClose();
        throw;
    }
    if (!isCurrent()) co_return;
    // Cleared before Close, so that OnClose doesn't report a finished task as cancelled.
    hasTask = false;
    callbackCancel = {};
    Close();
    if (onDone) onDone();
}

void UIAwait::OnOpen() {
    if (cancelButton) subscriptions.Add(cancelButton->OnClick, this, [this] { Close(); });
    if (scaleTweener) {
        // Jumps to the start of the reveal, so each opening begins with the cancel button
        // concealed.
        scaleTweener->PlayReverse();
        scaleTweener->SkipToEnd();
    }
    Restart(counting, CountSeconds());
}

Routine<> UIAwait::CountSeconds() {
    for (const int64_t start = Clocks::time;;) {
        const int64_t elapsed = Clocks::time - start;
        // The comparison is strict: with a delay of 5, the reveal starts when the count reaches 6.
        if (scaleTweener && elapsed > delayForCancel) scaleTweener->PlayForward();
        if (timerText) timerText->SetText(localeTag.Get({std::to_string(elapsed)}));
        co_await RealSeconds(0.1);
    }
}

void UIAwait::OnClose() {
    counting.Stop();
    // Both members are reset before the call, so the handler can already start a new request.
    const Action<> cancel = std::exchange(callbackCancel, {});
    if (std::exchange(hasTask, false) && cancel) cancel();
}

}  // namespace Tolvar::SDK
