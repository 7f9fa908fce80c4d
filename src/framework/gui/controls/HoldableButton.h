#pragma once

#include "core/Core.h"
#include "engine/canvas/widgets/Button.h"

namespace Tolvar::SDK {

/// A button that does something for as long as it is held.
class HoldableButton final : public Button {
public:
    static void Describe(TypeBuilder<HoldableButton>& type);

    /// After each press comes one release, also when the button is switched off under the finger.
    Event<> onPress, onRelease;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDisable() override;
};

}  // namespace Tolvar::SDK
