/*
 * Converts the screen's safe area into anchor fractions and applies them to the configured
 * rectangles, windows and main interface. This happens on enabling and again whenever this
 * object's own rectangle is resized, so the subscription has to last exactly as long as the
 * component is enabled.
 */
#include "hud/display/ScreenSafeAreaFitter.h"

#include "engine/canvas/Rect.h"
#include "engine/input/Screen.h"
#include "gui/windows/WindowBase.h"
#include "hud/display/UIMainInterface.h"

namespace Tolvar::SDK {

void ScreenSafeAreaFitter::Describe(TypeBuilder<ScreenSafeAreaFitter>& type) {
    type.Name("ScreenSafeAreaFitter")
        .Base<Component>()
        .Field("rectTransformsToResize", &ScreenSafeAreaFitter::rectTransformsToResize)
        .Field("windowsToResize", &ScreenSafeAreaFitter::windowsToResize)
        .Field("link", &ScreenSafeAreaFitter::link)
        .Field("resizeMainInterface", &ScreenSafeAreaFitter::resizeMainInterface);
}

void ScreenSafeAreaFitter::OnEnable() {
    Find<Rect>()->OnResized.Add<&ScreenSafeAreaFitter::ResizeWindows>(this);
    ResizeWindows();
}

void ScreenSafeAreaFitter::OnDisable() {
    if (const Ref<Rect> rect = Find<Rect>()) rect->OnResized.Remove<&ScreenSafeAreaFitter::ResizeWindows>(this);
}

void ScreenSafeAreaFitter::ResizeWindows() {
    // Anchors are fractions of the parent. On a 1000 x 2000 screen, a safe area at (0, 100) with
    // size 1000 x 1800 gives the anchors (0, 0.05) and (1, 0.95).
    const Vec2 screen = Screen::Size(), share(1 / screen.x, 1 / screen.y);
    const Rectangle safe = Screen::SafeArea();
    const auto fit = [&](Rect* rect) {
        if (rect != nullptr) rect->SetAnchors(safe.position * share, (safe.position + safe.size) * share);
    };
    for (const Ref<Rect>& rect : rectTransformsToResize) fit(rect.Get());
    for (const Ref<WindowBase>& window : windowsToResize) {
        if (window) fit(Rect::Of(&window->GetObject()));
    }
    if (resizeMainInterface && link) fit(Rect::Of(&link->GetObject()));
}

}  // namespace Tolvar::SDK
