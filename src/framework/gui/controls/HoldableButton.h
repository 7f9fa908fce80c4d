#pragma once

#include "core/Core.h"
#include "engine/canvas/widgets/Button.h"

namespace Tolvar::SDK {

/// A button that reports press and release, for actions that last while it is held.
class HoldableButton final : public Button {
public:
    static void Describe(TypeBuilder<HoldableButton>& type);

    /// Every press is followed by one release, even if the button is disabled while held.
    Event<> onPress, onRelease;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDisable() override;
};

}  // namespace Tolvar::SDK
