#pragma once

#include "engine/input/PointerEvent.h"
#include "world/bubbles/Bubble.h"
#include "world/map/IMapObject.h"

namespace Tolvar::SDK {

/// Can be tapped, on the map or as a part of the interface. Without an action it hands the tap on to what it floats
/// over.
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
    /// Makes any bubble a button; of two actions the last one counts.
    static BubbleButton& AddOnClick(Bubble& bubble, Action<> onClick);
};

/// Asks whether, with two buttons.
class ConfirmBubble final : public Bubble {
public:
    static void Describe(TypeBuilder<ConfirmBubble>& type);

    void Set(Action<> onConfirm, Action<> onCancel);

private:
    Ref<BubbleButton> confirmButton, cancelButton;
};

}  // namespace Tolvar::SDK
