/*
 * Connects the click of a button to GUIController, which receives this object and the stored hint
 * data.
 */
#include "gui/windows/ShowHintController.h"

#include "engine/canvas/widgets/Button.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

void ShowHintController::Describe(TypeBuilder<ShowHintController>& type) {
    type.Name("ShowHintController")
        .Base<Component>()
        .Field("data", &ShowHintController::data)
        .Field("button", &ShowHintController::button);
}

void ShowHintController::OnCreate() {
    // Drops the listeners added so far, so others must be added after this has run.
    button->OnClick.Clear();
    button->OnClick.Add<&ShowHintController::ShowHint>(this);
}

void ShowHintController::ShowHint() { GUIController::ShowHint(&GetObject(), data); }

}  // namespace Tolvar::SDK
