#pragma once

#include "core/localisation/StringLocale.h"
#include "gui/windows/GUIController.h"

namespace Engine {
class Button;
class Label;
class Tween;
}  // namespace Engine

namespace Tolvar::SDK {

/// The window that covers a task passed to GUIController::ShowAwaitUI. It counts the seconds and offers to cancel after
/// a while. A request that arrives while another is running is dropped, and a failed task leaves the window open.
class UIAwait final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIAwait>& type);

    /// Returns whether a new request would be accepted.
    bool IsReady() const { return !hasTask; }

    void OnCreate() override;
    void OnDestroy() override { callbackCancel = {}; }

private:
    void RunAwait(const GUIController::AwaitRequest& request);
    Routine<> Await(GUIController::Task task, Action<> onDone, int64_t id);
    Routine<> CountSeconds();
    void OnOpen() override;
    void OnClose() override;

    Ref<Label> timerText;
    StringLocale localeTag = "time_s";
    int delayForCancel = 5;
    Ref<Button> cancelButton;
    Ref<Tween> scaleTweener;  // reveals the cancel button

    bool hasTask = false;
    int64_t taskID = 0;
    Action<> callbackCancel;
    RoutineRef<> counting;
};

}  // namespace Tolvar::SDK
