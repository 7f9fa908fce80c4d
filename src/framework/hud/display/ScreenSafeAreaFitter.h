#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class Rect;
}

namespace Tolvar::SDK {

class UIMainInterface;
class WindowBase;

/// Fits rectangles into the screen's safe area, away from notches and rounded corners. This component's own rectangle
/// and the parents of the fitted rectangles must cover the whole screen.
class ScreenSafeAreaFitter final : public Component {
public:
    static void Describe(TypeBuilder<ScreenSafeAreaFitter>& type);

    void OnEnable() override;
    void OnDisable() override;

private:
    void ResizeWindows();

    std::vector<Ref<Rect>> rectTransformsToResize;
    std::vector<Ref<WindowBase>> windowsToResize;
    Ref<UIMainInterface> link;  // Optional. It is fitted too, unless `resizeMainInterface` is off.
    bool resizeMainInterface = true;
};

}  // namespace Tolvar::SDK
