#include "hud/display/ScreenSafeAreaFitter.h"

#include "engine/canvas/Rect.h"
#include "engine/input/Screen.h"

namespace Tolvar::SDK {

void ScreenSafeAreaFitter::Describe(TypeBuilder<ScreenSafeAreaFitter>& type) {
    type.Name("ScreenSafeAreaFitter")
        .Base<Component>()
        .Field("rectTransformsToResize", &ScreenSafeAreaFitter::rectTransformsToResize);
}

void ScreenSafeAreaFitter::OnEnable() {
    Find<Rect>()->OnResized.Add<&ScreenSafeAreaFitter::ResizeWindows>(this);
    ResizeWindows();
}

void ScreenSafeAreaFitter::OnDisable() {
    if (const Ref<Rect> rect = Find<Rect>()) rect->OnResized.Remove<&ScreenSafeAreaFitter::ResizeWindows>(this);
}

void ScreenSafeAreaFitter::ResizeWindows() {
    const Vec2 screen = Screen::Size(), share(1 / screen.x, 1 / screen.y);
    const Rectangle safe = Screen::SafeArea();
    for (const Ref<Rect>& rect : rectTransformsToResize) {
        if (rect) rect->SetAnchors(safe.position * share, (safe.position + safe.size) * share);
    }
}

}  // namespace Tolvar::SDK
