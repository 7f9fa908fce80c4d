#include "gui/windows/ScreenShapeSize.h"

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

// An almost square window, such as one that fills half of a desktop, is too low for the tallest windows of the game.
void ScreenShapeSize::Update() {
    constexpr float Margins = 100;  // for the ribbon and the picture above the frame
    const float height = Screen::Size().y / Canvas::Around(GetObject())->ScaleFactor();
    Find<Rect>()->SetSize(GUIManager::IsLandscape() || upright.y > height - Margins ? wide : upright);
}

}  // namespace Tolvar::SDK
