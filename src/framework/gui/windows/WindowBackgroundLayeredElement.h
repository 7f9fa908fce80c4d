#pragma once

#include "engine/input/PointerEvent.h"
#include "gui/windows/WindowBackgroundBase.h"

namespace Tolvar::SDK {

/// The background of a single window. After fading out it is deactivated and can be reused.
class WindowBackgroundLayeredElement final : public Component, public IPointerClick, public WindowBackgroundPanels {
public:
    static void Describe(TypeBuilder<WindowBackgroundLayeredElement>& type);

    /// Returns the window, or null while the element is free.
    const Ref<WindowBase>& Target() const { return target; }
    void Show(WindowBase& window, WindowBackgroundBase::Mode mode);
    void Hide();

    void OnCreate() override;
    void OnDisable() override { target = nullptr; }
    void OnPointerClick(PointerEvent& event) override;

private:
    std::array<Ref<ShowHidePanel>, 3> Panels() const;
    void TryRemove();

    Ref<WindowBase> target;
    bool isHiding = false;
};

}  // namespace Tolvar::SDK
