#pragma once

#include "engine/input/PointerEvent.h"
#include "gui/windows/WindowBackgroundBase.h"

namespace Tolvar::SDK {

/// A single background shared by all windows. It moves behind the window that needs it.
class WindowBackground final : public WindowBackgroundBase, public IPointerClick, public WindowBackgroundPanels {
public:
    static void Describe(TypeBuilder<WindowBackground>& type);

    static Ref<WindowBackground> Instance() { return Cast<WindowBackground>(WindowBackgroundBase::Instance()); }

    /// Closes the top window as a click on the background would.
    static void CloseTopWindow();
    /// Raised after each click on the background, with the screen position.
    Event<Vec2> OnClick;

    void OnEnable() override;
    void OnDisable() override;
    void OnPointerClick(PointerEvent& event) override;

protected:
    void DoShow(const Ref<WindowBase>& window, Mode mode) override;
    void DoHide(const Ref<WindowBase>& window) override;

private:
    void Refresh();
    void ShowAt(const Ref<SceneObject>& target, Mode mode);

    /// While HUD parts are visible, the background is placed behind this object.
    Ref<SceneObject> targetWhenUIVisible;
};

}  // namespace Tolvar::SDK
