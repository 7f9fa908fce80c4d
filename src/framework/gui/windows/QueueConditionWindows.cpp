/*
 * Holds queued calls until AnyWindowsOpened, which ignores secondary windows by default, returns
 * false; the closing of a window prompts a new check.
 */
#include "gui/windows/QueueConditionWindows.h"

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

bool QueueConditionWindows::IsValid() const { return !GUIManager::AnyWindowsOpened(); }

void QueueConditionWindows::Subscribe() { GUIManager::OnWindowClosed.Add<&QueueConditionWindows::CheckWindow>(this); }

void QueueConditionWindows::Unsubscribe() {
    GUIManager::OnWindowClosed.Remove<&QueueConditionWindows::CheckWindow>(this);
}

}  // namespace Tolvar::SDK
