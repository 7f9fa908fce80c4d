/*
 * Keeps a pool of background elements and drives it from the window opened and closed events. An
 * opened window that needs a background gets the element it already has, a free one or a new copy
 * of the template. Closing hides that element, which can serve another window once its target is
 * cleared. The static Show and Hide of the base class end in the same DoShow and DoHide.
 */
#include "gui/windows/WindowBackgroundLayered.h"

#include <algorithm>

#include "gui/windows/GUIManager.h"
#include "gui/windows/WindowBackgroundLayeredElement.h"

namespace Tolvar::SDK {

namespace {

Ref<WindowBase> OrFirst(const Ref<WindowBase>& window) {
    // The condition groups as (window || all.empty()), so a null window stays null when no windows
    // exist. Callers have to test the result.
    const std::vector<Ref<WindowBase>>& all = WindowBase::ExistingOrdered();
    return window || all.empty() ? window : all.front();
}

}  // namespace

void WindowBackgroundLayered::Describe(TypeBuilder<WindowBackgroundLayered>& type) {
    type.Name("Tolvar.SDK.GUI.WindowBackgroundLayered")
        .Base<Component>()
        .Field("element", &WindowBackgroundLayered::element);
}

void WindowBackgroundLayered::OnEnable() {
    // The base call stores this object as the instance through which the static Show and Hide
    // work.
    WindowBackgroundBase::OnEnable();
    GUIManager::OnWindowOpened.Add<&WindowBackgroundLayered::OnWindowOpened>(this);
    GUIManager::OnWindowClosed.Add<&WindowBackgroundLayered::OnWindowClosed>(this);
}

void WindowBackgroundLayered::OnDisable() {
    GUIManager::OnWindowOpened.Remove<&WindowBackgroundLayered::OnWindowOpened>(this);
    GUIManager::OnWindowClosed.Remove<&WindowBackgroundLayered::OnWindowClosed>(this);
}

void WindowBackgroundLayered::OnWindowOpened(WindowBase& window) {
    if (const std::optional<Mode> mode = GetMode(window)) DoShow(&window, *mode);
}

Ref<WindowBackgroundLayeredElement> WindowBackgroundLayered::GetElement(const Ref<WindowBase>& window) const {
    // A null `window` matches an element without a target, which is how DoShow looks for a free
    // one.
    const auto found =
        std::ranges::find_if(elements, [&](const auto& each) { return each && each->Target() == window; });
    return found != elements.end() ? *found : nullptr;
}

void WindowBackgroundLayered::DoShow(const Ref<WindowBase>& window, Mode mode) {
    const Ref<WindowBase> target = OrFirst(window);
    if (!target) return;
    // An element that is still fading out keeps its target, so a window reopened at that moment
    // gets the same element back instead of a second one.
    Ref<WindowBackgroundLayeredElement> shown = GetElement(target);
    if (!shown) shown = GetElement(nullptr);  // reuse a free element
    if (!shown) {
        shown = element->GetObject().Copy(&GetObject()).Find<WindowBackgroundLayeredElement>();
        elements.push_back(shown);
    }
    shown->Show(*target, mode);
}

void WindowBackgroundLayered::DoHide(const Ref<WindowBase>& window) {
    const Ref<WindowBase> target = OrFirst(window);
    if (const Ref<WindowBackgroundLayeredElement> shown = target ? GetElement(target) : nullptr) shown->Hide();
}

}  // namespace Tolvar::SDK
