/*
 * Keeps the first vignette created in a static reference and passes requests to show or hide on to
 * the panel beside it; without a vignette they do nothing.
 */
#include "gui/windows/GUIVignette.h"

#include "engine/scene/SceneObject.h"
#include "gui/controls/ShowHidePanel.h"

namespace Tolvar::SDK {

constinit Ref<GUIVignette> GUIVignette::main;

void GUIVignette::Describe(TypeBuilder<GUIVignette>& type) {
    type.Name("Tolvar.SDK.GUI.GUIVignette").Base<Component>().Companion<ShowHidePanel>();
}

void GUIVignette::OnCreate() {
    if (!main) main = this;
}

void GUIVignette::SetVisible(bool isVisible, float speed) {
    if (main) main->Find<ShowHidePanel>()->SetVisible(isVisible, speed);
}

}  // namespace Tolvar::SDK
