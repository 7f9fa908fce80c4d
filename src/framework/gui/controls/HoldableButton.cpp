/*
 * Compares IsPressed() around the base Button's handling, so the events follow accepted presses
 * and not every pointer event.
 */
#include "gui/controls/HoldableButton.h"

namespace Tolvar::SDK {

void HoldableButton::Describe(TypeBuilder<HoldableButton>& type) { type.Name("HoldableButton").Base<Button>(); }

void HoldableButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    if (IsPressed()) onPress.Raise();
}

void HoldableButton::OnPointerUp(PointerEvent& event) {
    // Read first, because the base call may clear the pressed state.
    const bool wasPressed = IsPressed();
    Button::OnPointerUp(event);
    if (wasPressed) onRelease.Raise();
}

void HoldableButton::OnDisable() {
    const bool wasPressed = IsPressed();
    Button::OnDisable();
    if (wasPressed) onRelease.Raise();
}

}  // namespace Tolvar::SDK
