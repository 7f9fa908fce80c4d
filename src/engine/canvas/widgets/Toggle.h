#pragma once

#include "engine/canvas/widgets/Button.h"

namespace Engine {

/// A button that goes on and off.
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
    Ref<Graphic> mark;  // to be seen while it is on
};

}  // namespace Engine
