#include "gui/windows/ScreenShapeSize.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Rect.h"
#include "engine/input/Screen.h"
#include "gui/windows/GUIManager.h"

namespace Tolvar::SDK {

void ScreenShapeSize::Describe(TypeBuilder<ScreenShapeSize>& type) {
    type.Name("Tolvar.SDK.GUI.ScreenShapeSize")
        .Base<Component>()
        .Field("wide", &ScreenShapeSize::wide)
        .Field("upright", &ScreenShapeSize::upright);
}

void ScreenShapeSize::OnEnable() {
    GUIManager::OnDimentionChangeGlobal.Add<&ScreenShapeSize::Update>(this);
    Update();
}

void ScreenShapeSize::OnDisable() { GUIManager::OnDimentionChangeGlobal.Remove<&ScreenShapeSize::Update>(this); }

// An almost square screen, such as a window that fills half of a desktop, is too low for the tallest windows of the
// game and too narrow for the widest.
void ScreenShapeSize::Update() {
    constexpr Vec2 Margins{30, 100};  // The upper one is for the ribbon and the picture above the frame.
    const Vec2 room = Screen::Size() / Canvas::Around(GetObject())->ScaleFactor() - Margins;
    const Vec2 size = GUIManager::IsLandscape() || upright.y > room.y ? wide : upright;
    Find<Rect>()->SetSize({std::min(size.x, room.x), size.y});
}

}  // namespace Tolvar::SDK
