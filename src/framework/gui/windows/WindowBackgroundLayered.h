#pragma once

#include "gui/windows/WindowBackgroundBase.h"

namespace Tolvar::SDK {

class WindowBackgroundLayeredElement;

/// A background for each open window.
class WindowBackgroundLayered final : public WindowBackgroundBase {
public:
    static void Describe(TypeBuilder<WindowBackgroundLayered>& type);

    /// That of a window; none when it has none.
    Ref<WindowBackgroundLayeredElement> GetElement(const Ref<WindowBase>& window) const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    // Without a window, that of the first one there is.

    void DoShow(const Ref<WindowBase>& window, Mode mode) override;
    void DoHide(const Ref<WindowBase>& window) override;

private:
    void OnWindowOpened(WindowBase& window);
    void OnWindowClosed(WindowBase& window) { DoHide(&window); }

    Ref<WindowBackgroundLayeredElement> element;  // what they are made from
    std::vector<Ref<WindowBackgroundLayeredElement>> elements;
};

}  // namespace Tolvar::SDK
