#pragma once

#include "engine/input/PointerEvent.h"
#include "world/bubbles/Bubble.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// A bubble that can be tapped, on the map or in the UI. If it has no action, it forwards the tap to the object it
/// floats over.
class BubbleButton : public Bubble, public IPointerClick, public IClickable {
public:
    static void Describe(TypeBuilder<BubbleButton>& type);

    static StaticEvent<BubbleButton&> OnBubbleClick;

    void SetOnClick(Action<> action) { onClick = std::move(action); }

    void OnTap() override;
    void OnPointerClick(PointerEvent&) override { OnTap(); }
    void OnDestroy() override;

private:
    void TapBelow();

    Action<> onClick;
    std::string soundReaction;
};

class ExBubbleButton {
public:
    /// Turns any bubble into a button. A later action replaces an earlier one.
    static BubbleButton& AddOnClick(Bubble& bubble, Action<> onClick);
};

/// A bubble with confirm and cancel buttons.
class ConfirmBubble final : public Bubble {
public:
    static void Describe(TypeBuilder<ConfirmBubble>& type);

    void Set(Action<> onConfirm, Action<> onCancel);

private:
    Ref<BubbleButton> confirmButton, cancelButton;
};

}  // namespace Tolvar::SDK
