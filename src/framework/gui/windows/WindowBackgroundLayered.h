#pragma once

#include "gui/windows/WindowBackgroundBase.h"

namespace Tolvar::SDK {

class WindowBackgroundLayeredElement;

/// Gives each open window its own background.
class WindowBackgroundLayered final : public WindowBackgroundBase {
public:
    static void Describe(TypeBuilder<WindowBackgroundLayered>& type);

    /// Returns the background of `window`, or null if it has none.
    Ref<WindowBackgroundLayeredElement> GetElement(const Ref<WindowBase>& window) const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    // If no window is given, these use the first window.

    void DoShow(const Ref<WindowBase>& window, Mode mode) override;
    void DoHide(const Ref<WindowBase>& window) override;

private:
    void OnWindowOpened(WindowBase& window);
    void OnWindowClosed(WindowBase& window) { DoHide(&window); }

    Ref<WindowBackgroundLayeredElement> element;  // template for the backgrounds
    std::vector<Ref<WindowBackgroundLayeredElement>> elements;
};

}  // namespace Tolvar::SDK
