/*
 * Runs the background of one window from showing to reuse. Show binds the target and places the
 * object behind it, while Hide asks all panels to disappear. TryRemove runs after Hide and after
 * each panel's OnHidden, and deactivates the object when no panel is left to wait for. OnDisable
 * then clears the target, which marks the element as free.
 */
#include "gui/windows/WindowBackgroundLayeredElement.h"

#include <algorithm>

namespace Tolvar::SDK {

void WindowBackgroundLayeredElement::Describe(TypeBuilder<WindowBackgroundLayeredElement>& type) {
    type.Name("Tolvar.SDK.GUI.WindowBackgroundLayeredElement").Base<Component>();
    DescribeFields(type);
}

std::array<Ref<ShowHidePanel>, 3> WindowBackgroundLayeredElement::Panels() const {
    return {solidBackground, vignetteBackground, stripesBackground};
}

void WindowBackgroundLayeredElement::OnCreate() {
    for (const Ref<ShowHidePanel>& panel : Panels()) {
        if (panel) panel->OnHidden.Add<&WindowBackgroundLayeredElement::TryRemove>(this);
    }
}

void WindowBackgroundLayeredElement::Show(WindowBase& window, WindowBackgroundBase::Mode mode) {
    target = &window;
    // Cancels a pending removal. Otherwise a panel that this mode hides could deactivate the
    // element while its window is open.
    isHiding = false;
    GetObject().SetActive(true);
    ShowPanels(mode);
    PutBelow(GetObject(), window.GetObject(), SceneObject::Keep::LocalPlace);
}

void WindowBackgroundLayeredElement::Hide() {
    isHiding = true;
    ShowPanels(WindowBackgroundBase::Mode::Transparent);
    // If no panel is assigned, no OnHidden event will come, so the check is also made here.
    TryRemove();
}

void WindowBackgroundLayeredElement::TryRemove() {
    const auto isGone = [](const Ref<ShowHidePanel>& panel) { return !panel || panel->IsHidden(); };
    if (isHiding && std::ranges::all_of(Panels(), isGone)) GetObject().SetActive(false);
}

void WindowBackgroundLayeredElement::OnPointerClick(PointerEvent&) {
    if (target && target->IsBackgroundClickCloseable()) target->Close();
}

}  // namespace Tolvar::SDK
