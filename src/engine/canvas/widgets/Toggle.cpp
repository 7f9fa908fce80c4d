/*
 * Adds an on/off state and its mark to a button. SetOn reports changes, while OnEnable merely
 * brings the mark in line.
 */
#include "engine/canvas/widgets/Toggle.h"

namespace Engine {

void Toggle::Describe(TypeBuilder<Toggle>& type) {
    type.Name("Toggle")
        .Base<Button>()
        .Field("on", &Toggle::on)
        .Field("mark", &Toggle::mark)
        .Operation("SetOn", &Toggle::SetOn);
}

void Toggle::SetOn(bool isOn) {
    if (on == isOn) return;
    on = isOn;
    ShowMark();
    OnChanged.Raise(on);
}

void Toggle::ShowMark() {
    if (mark) mark->SetEnabled(on);
}

void Toggle::OnPointerClick(PointerEvent& event) {
    if (IsUsable()) SetOn(!on);
    // Runs after the switch, so click listeners see the new state.
    Button::OnPointerClick(event);
}

void Toggle::OnEnable() {
    Button::OnEnable();
    ShowMark();
}

}  // namespace Engine
