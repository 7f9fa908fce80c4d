/*
 * Rotates through promotional buttons in an endless cycle: choose a ready one, show it, hide it,
 * pause, choose again. Each step schedules the next in a delay queue owned by the box, so at most
 * one step is pending. Enabling the box starts the cycle, and disabling it removes the pending
 * step.
 */
#include "gui/videos/ButtonsBox.h"

#include "core/facades/AdsTolvar.h"
#include "core/runtime/Delay.h"
#include "engine/animation/StateAnimator.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void VideoRotatingButton::Describe(TypeBuilder<VideoRotatingButton>& type) {
    type.Base<UIVideoButton>().Operation("OnTapInvoke", &VideoRotatingButton::OnTapInvoke);
}

bool VideoRotatingButton::IsReady() const { return AdsTolvar::RewardVideoReady(ActionId()); }

void VideoRotatingButton::RefreshRotating() {
    // The box activates the object in response to this event, so Refresh then works on a shown
    // button.
    OnRefreshed.RaiseOnce(&GetObject());
    Refresh();
}

void ButtonsBox::Describe(TypeBuilder<ButtonsBox>& type) {
    type.Base<Component>()
        .Field("buttons", &ButtonsBox::buttons)
        .Field("animator", &ButtonsBox::animator)
        .Field("hideTrigger", &ButtonsBox::hideTrigger)
        .Field("showTrigger", &ButtonsBox::showTrigger)
        .Field("timer", &ButtonsBox::timer)
        .Field("delayHidden", &ButtonsBox::delayHidden)
        .Field("delayRepeat", &ButtonsBox::delayRepeat);
}

void ButtonsBox::OnCreate() {
    for (const Ref<IRotatingButton>& button : buttons) button->OnTap.Add<&ButtonsBox::HideButton>(this);
}

void ButtonsBox::OnDisable() {
    if (animator) animator->SetTrigger(hideTrigger);
    Delay::RemoveQueue(this);
}

void ButtonsBox::DeactivateButtons() const {
    for (const Ref<IRotatingButton>& button : buttons) {
        // The interface isn't a Component, so the object is reached by a cast across the class. An
        // empty entry casts to null and is skipped.
        if (auto* component = dynamic_cast<Component*>(button.Get())) component->GetObject().SetActive(false);
    }
}

void ButtonsBox::ChangeButton() {
    DeactivateButtons();
    const Ref<IRotatingButton> button = ChooseButton();
    if (!button) return Delay::CallInQueueLate(Bind<&ButtonsBox::ChangeButton>(this), this, delayRepeat);
    // Removing first keeps the subscription single if an earlier one is still there.
    button->OnRefreshed.Remove<&ButtonsBox::ShowButton>(this);
    button->OnRefreshed.Add<&ButtonsBox::ShowButton>(this);
    button->RefreshRotating();
}

Ref<IRotatingButton> ButtonsBox::ChooseButton() {
    const auto ready =
        std::ranges::find_if(buttons, [](const Ref<IRotatingButton>& button) { return button && button->IsReady(); });
    if (ready == buttons.end()) return nullptr;
    // Moves the chosen button to the end and keeps the order of the others. If only B of A, B, C
    // is ready, the list becomes A, C, B.
    std::rotate(ready, ready + 1, buttons.end());
    return buttons.back();
}

void ButtonsBox::ShowButton(Ref<SceneObject> buttonObject) {
    if (buttonObject) buttonObject->SetActive(true);
    if (animator) animator->SetTrigger(showTrigger);
    Delay::CallInQueueLate(Bind<&ButtonsBox::HideButton>(this), this, timer);
}

// The queue holds one call per owner, so this replaces the pending one.
void ButtonsBox::HideButton() {
    // A tap must not restart the cycle of a disabled box.
    if (!IsActiveAndEnabled()) return;
    if (animator) animator->SetTrigger(hideTrigger);
    // The buttons stay active for this delay, so the hide animation still has something to show.
    Delay::CallInQueueLate(Bind<&ButtonsBox::AfterHideButtons>(this), this, 1);
}

void ButtonsBox::AfterHideButtons() {
    DeactivateButtons();
    Delay::CallInQueueLate(Bind<&ButtonsBox::ChangeButton>(this), this, delayHidden);
}

}  // namespace Tolvar::SDK
