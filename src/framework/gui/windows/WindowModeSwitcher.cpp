/*
 * Sets an object's mode to the short class name of whichever window component on that object
 * opens.
 */
#include "gui/windows/WindowModeSwitcher.h"

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void WindowModeSwitcher::Describe(TypeBuilder<WindowModeSwitcher>& type) {
    type.Name("Tolvar.SDK.GUI.WindowModeSwitcher").Base<ModeSwitcher>();
}

void WindowModeSwitcher::OnCreate() {
    GUIManager::OnWindowOpened.Add<&WindowModeSwitcher::OnWindowOpened>(this);
    // Windows opened before the subscription are replayed in opening order, so the latest one on
    // this object decides the mode.
    for (const Ref<WindowBase>& window : WindowBase::Opened()) {
        if (window) OnWindowOpened(*window);
    }
}

void WindowModeSwitcher::OnWindowOpened(WindowBase& window) {
    if (&window.GetObject() == &GetObject()) SetMode(window.GetType().ShortName());
}

}  // namespace Tolvar::SDK
