/*
 * Turns taps on a bubble into actions. A tap raises the static click event, then runs the button's
 * own action or, without one, climbs the object tree to the nearest ancestor with something
 * clickable. The sound comes last.
 */
#include "world/bubbles/BubbleButton.h"

#include "core/runtime/AudioController.h"

namespace Tolvar::SDK {

constinit StaticEvent<BubbleButton&> BubbleButton::OnBubbleClick;

void BubbleButton::Describe(TypeBuilder<BubbleButton>& type) {
    type.Base<Bubble>().Field("soundReaction", &BubbleButton::soundReaction);
}

void BubbleButton::OnTap() {
    // Copied up front, so that playing the sound doesn't read the member after an action that may
    // have removed this bubble.
    const std::string sound = soundReaction;
    OnBubbleClick.Raise(*this);
    if (onClick) {
        onClick();
    } else {
        TapBelow();
    }
    if (!sound.empty()) AudioController::Play(sound);
}

void BubbleButton::TapBelow() {
    // Starts at the parent, so the button doesn't find itself and tap itself again.
    for (const SceneObject* object = GetObject().Parent(); object != nullptr; object = object->Parent()) {
        const std::vector<Ref<IClickable>> clickables = object->FindAll<IClickable>();
        for (const Ref<IClickable>& clickable : clickables) {
            if (clickable) clickable->OnTap();
        }
        if (!clickables.empty()) return;
    }
}

void BubbleButton::OnDestroy() {
    onClick = {};
    Bubble::OnDestroy();
}

BubbleButton& ExBubbleButton::AddOnClick(Bubble& bubble, Action<> onClick) {
    auto& button = bubble.GetObject().FindOrAdd<BubbleButton>();
    button.SetOnClick(std::move(onClick));
    return button;
}

void ConfirmBubble::Describe(TypeBuilder<ConfirmBubble>& type) {
    type.Base<Bubble>()
        .Field("confirmButton", &ConfirmBubble::confirmButton)
        .Field("cancelButton", &ConfirmBubble::cancelButton);
}

// Neither button is checked for null, so the prefab must set both. An empty action makes that
// button forward its taps.
void ConfirmBubble::Set(Action<> onConfirm, Action<> onCancel) {
    confirmButton->SetOnClick(std::move(onConfirm));
    cancelButton->SetOnClick(std::move(onCancel));
}

}  // namespace Tolvar::SDK
