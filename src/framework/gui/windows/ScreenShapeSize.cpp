#include "gui/windows/ScreenShapeSize.h"

#include "engine/canvas/Rect.h"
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

void ScreenShapeSize::Update() { Find<Rect>()->SetSize(GUIManager::IsLandscape() ? wide : upright); }

}  // namespace Tolvar::SDK
