#pragma once

#include "engine/canvas/widgets/Button.h"

namespace Engine {

/// A button that switches between on and off.
class Toggle final : public Button {
public:
    static void Describe(TypeBuilder<Toggle>& type);

    bool IsOn() const { return on; }
    void SetOn(bool isOn);
    Event<bool> OnChanged;

    void OnPointerClick(PointerEvent& event) override;
    void OnEnable() override;

private:
    void ShowMark();

    bool on = false;
    Ref<Graphic> mark;  // shown while the toggle is on
};

}  // namespace Engine
