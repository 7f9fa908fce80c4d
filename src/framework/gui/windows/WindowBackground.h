#pragma once

#include "engine/input/PointerEvent.h"
#include "gui/windows/WindowBackgroundBase.h"

namespace Tolvar::SDK {

/// One background for all windows, which moves below the one that needs it.
class WindowBackground final : public WindowBackgroundBase, public IPointerClick, public WindowBackgroundPanels {
public:
    static void Describe(TypeBuilder<WindowBackground>& type);

    static Ref<WindowBackground> Instance() { return Cast<WindowBackground>(WindowBackgroundBase::Instance()); }

    /// As a click beside it does.
    static void CloseTopWindow();
    /// After each click on it, with the place on the screen.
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

    /// Where it belongs while parts of the heads-up display are to be seen: below these.
    Ref<SceneObject> targetWhenUIVisible;
};

}  // namespace Tolvar::SDK
