/*
 * Places one shared background behind the open windows. While it is enabled, the opening or
 * closing of a window makes Refresh go through the open windows, merge their modes and pick the
 * object to sit behind, and ShowAt applies both. A click on the background first closes windows,
 * which leads back to Refresh through the window event, and then raises OnClick.
 */
#include "gui/windows/WindowBackground.h"

#include <limits>

#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void WindowBackground::Describe(TypeBuilder<WindowBackground>& type) {
    type.Name("Tolvar.SDK.GUI.WindowBackground")
        .Base<Component>()
        .Field("targetWhenUIVisible", &WindowBackground::targetWhenUIVisible);
    DescribeFields(type);
}

void WindowBackground::OnEnable() {
    WindowBackgroundBase::OnEnable();
    GUIManager::OnWindowOpened.Add<&WindowBackground::Refresh>(this);
    GUIManager::OnWindowClosed.Add<&WindowBackground::Refresh>(this);
}

void WindowBackground::OnDisable() {
    GUIManager::OnWindowOpened.Remove<&WindowBackground::Refresh>(this);
    GUIManager::OnWindowClosed.Remove<&WindowBackground::Refresh>(this);
}

// Combines the background modes of all open windows and moves the background behind one of them.
void WindowBackground::Refresh() {
    Ref<SceneObject> target;
    Mode mode = Mode::Transparent;
    int bestIndex = std::numeric_limits<int>::max();
    bool isAnyBelow = false;
    for (const Ref<WindowBase>& window : WindowBase::Opened()) {
        if (!window || window->Has(WindowSettings::Secondary)) continue;
        // False for the first window that isn't secondary, true for later ones. Set before the
        // mode is checked, so a window without a mode still counts as lying below.
        const bool isOnTop = std::exchange(isAnyBelow, true);
        const std::optional<Mode> wanted = GetMode(*window);
        if (!wanted) continue;
        mode = mode | *wanted;
        const int index = window->WindowIndex();
        // A higher index wins, but a window with UseTransparentBack also wins with a lower one:
        // after index 5, such a window with index 3 takes over.
        const bool isBetter =
            index > bestIndex || (window->Has(WindowSettings::UseTransparentBack) && index < bestIndex);
        if (target && !isBetter) continue;
        // A window on top of another one dims that window, and with it the HUD.
        const bool dimsAnother = isOnTop && !window->Has(WindowSettings::UseTransparentBack);
        const bool isBelowUI = window->IsUIVisible() && targetWhenUIVisible && !dimsAnother;
        target = isBelowUI ? targetWhenUIVisible : Ref(&window->GetObject());
        // The -1 ranks the HUD target lowest, so a later window with an index of 0 or more
        // replaces it.
        bestIndex = isBelowUI ? -1 : index;
    }
    ShowAt(target, mode);
}

void WindowBackground::DoShow(const Ref<WindowBase>& window, Mode mode) {
    ShowAt(window ? &window->GetObject() : nullptr, mode);
}

void WindowBackground::DoHide(const Ref<WindowBase>&) { ShowAt(nullptr, Mode::Transparent); }

void WindowBackground::ShowAt(const Ref<SceneObject>& target, Mode mode) {
    ShowPanels(mode);
    // Without a target only the panels change, and the background stays where it is.
    if (target) PutBelow(GetObject(), *target, SceneObject::Keep::WorldPlace);
}

void WindowBackground::OnPointerClick(PointerEvent& event) {
    CloseTopWindow();
    OnClick.Raise(event.position);
}

void WindowBackground::CloseTopWindow() {
    if (!GUIManager::AnyWindowsOpened()) return;
    Ref<WindowBase> top;
    int topIndex = -1;
    for (size_t i = WindowBase::Opened().size(); i-- > 0;) {
        const Ref<WindowBase>& window = WindowBase::Opened()[i];
        if (!window || window->Has(WindowSettings::Secondary) || window->Has(WindowSettings::HideDarkBack)) continue;
        const int index = window->GetObject().SiblingIndex();
        // The list is walked from its end, so of equal indexes the later entry wins.
        if (index <= topIndex) continue;
        top = window;
        topIndex = index;
    }
    if (top && top->IsBackgroundClickCloseable()) {
        top->Close();
    } else {
        // Not forced, so windows that are ManualCloseOnly stay open.
        GUIManager::CloseAllWindows();
    }
}

}  // namespace Tolvar::SDK
