/*
 * Keeps a condition in step with the open windows by evaluating it again whenever one opens or
 * closes, from OnInit until OnDeInit.
 */
#include "gui/windows/ConditionWindowOpened.h"

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void ConditionWindowOpened::Describe(TypeBuilder<ConditionWindowOpened>& type) {
    type.Name("Tolvar.SDK.GUI.ConditionWindowOpened")
        .Base<Condition>()
        .Field("Type", &ConditionWindowOpened::windowType);
}

bool ConditionWindowOpened::IsMatchingWindow(const WindowBase& window) const {
    return windowType != nullptr && window.GetType().Is(*windowType);
}

void ConditionWindowOpened::OnInit() {
    GUIManager::OnWindowOpened.Add<&ConditionWindowOpened::Check>(this);
    GUIManager::OnWindowClosed.Add<&ConditionWindowOpened::Check>(this);
    // The events report only later changes, so a window that is already open needs this first
    // check.
    Check();
}

void ConditionWindowOpened::OnDeInit() {
    GUIManager::OnWindowOpened.Remove<&ConditionWindowOpened::Check>(this);
    GUIManager::OnWindowClosed.Remove<&ConditionWindowOpened::Check>(this);
}

// Ignores which window raised the event and asks about the type as a whole, so closing one of two
// matching windows leaves the condition true.
void ConditionWindowOpened::Check() { SetTrue(windowType != nullptr && GUIManager::IsWindowOpened(*windowType)); }

}  // namespace Tolvar::SDK
