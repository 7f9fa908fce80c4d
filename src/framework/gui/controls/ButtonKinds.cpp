/*
 * Implements buttons and small components that react to clicks: a check box, a confirming button,
 * list items that run an action, an animated toggle and a notice about a required level. Several
 * of them look for their button, switcher or animator themselves when the field is unset, and do
 * so before first using it. The list items share InitButton, which connects the action and
 * completes the item.
 */
#include "gui/controls/ButtonKinds.h"

#include "engine/animation/StateAnimator.h"
#include "engine/canvas/Label.h"
#include "gui/toasts/SoaringText.h"

namespace Tolvar::SDK {

void CheckBoxButton::Describe(TypeBuilder<CheckBoxButton>& type) {
    type.Base<Component>().Field("checkImage", &CheckBoxButton::checkImage);
}

void CheckBoxButton::OnPointerClick(PointerEvent&) {
    // The state flips before the event, so listeners that read Active() see the same state as the
    // one they are passed.
    SetActive(!Active());
    OnChange.Raise(Active());
}

void LongPressButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    OnPressed.Raise();
}

void ConfirmButton::Describe(TypeBuilder<ConfirmButton>& type) {
    type.Base<Button>().Field("modeSwitcher", &ConfirmButton::modeSwitcher).Field("animator", &ConfirmButton::animator);
}

void ConfirmButton::SetMode(Modes newMode) {
    // The mode is remembered even without a switcher to show it.
    mode = newMode;
    if (modeSwitcher) modeSwitcher->SetMode(mode);
}

void ConfirmButton::Reset() {
    SetMode(Modes::Normal);
    if (animator) animator->SetBool("isWait", false);
}

// The toast is hidden first, so that one which the click itself shows stays visible.
void ConfirmButton::OnPointerClick(PointerEvent& event) {
    SoaringText::Hide();
    Button::OnPointerClick(event);
    // Runs after the click was handled, so the handlers still see the mode from before it. A mode
    // that they set during the click is undone here.
    Reset();
}

void ConfirmButton::OnEnable() {
    Button::OnEnable();
    // References set in the content take precedence; the search fills only the gaps. Both must be
    // known before Reset, which uses them to show the normal state.
    if (!modeSwitcher) modeSwitcher = Find<ModeSwitcher>();
    if (!animator) animator = Find<StateAnimator>();
    Reset();
}

void PriceButton::Describe(TypeBuilder<PriceButton>& type) {
    type.Base<Component>()
        .Field("mode", &PriceButton::mode)
        .Field("price", &PriceButton::price)
        .Field("button", &PriceButton::button);
}

void PriceButton::SetPrice(int value) { price->SetText(std::to_string(value)); }

void SimpleButtonItem::Describe(TypeBuilder<SimpleButtonItem>& type) {
    type.Base<GUIItem>().Field("button", &SimpleButtonItem::button);
}

void SimpleButtonItem::InitButton(const Action<>& onClick) {
    if (!button) button = Find<Button>();
    // An item can be initialised again with another action. Ending the old connection first keeps
    // one click from running both.
    click.End();
    click = button->OnClick.Add(this, [handler = onClick.AsHandler()] {
        // Checked at each click, not when connecting: the target of the action may be gone by
        // then, and the click does nothing.
        if (handler.IsSet() && handler.IsLiving()) handler();
    });
    GUIItem::Init();
}

void SimpleButtonItem::Deinit() {
    click.End();
    GUIItem::Deinit();
}

void SimpleImageButton::Describe(TypeBuilder<SimpleImageButton>& type) {
    type.Base<SimpleButtonItem>().Field("image", &SimpleImageButton::image);
}

void SimpleImageButton::Init(const Action<>& onClick, Ref<Sprite> sprite) {
    if (image) image->SetSprite(sprite);
    // Comes after the image is set, because InitButton also runs GUIItem::Init, which should find
    // the item filled.
    InitButton(onClick);
}

void SimpleTextButton::Describe(TypeBuilder<SimpleTextButton>& type) {
    type.Base<SimpleButtonItem>().Field("text", &SimpleTextButton::text);
}

void SimpleTextButton::Init(const Action<>& onClick, std::string caption) {
    if (text) text->SetText(std::move(caption));
    InitButton(onClick);
}

void ToggleSlider::Describe(TypeBuilder<ToggleSlider>& type) {
    type.Base<ModeSwitcher>()
        .Field("nameIsOnBool", &ToggleSlider::nameIsOnBool)
        .Field("animator", &ToggleSlider::animator);
}

void ToggleSlider::OnEnable() {
    Refresh();
    // Raised although the mode hasn't changed, so that listeners learn the current mode whenever
    // the slider is enabled.
    OnSetMode.Raise(Mode());
}

void ToggleSlider::RefreshAnimator(int newMode) {
    // Only mode 1 counts as on; 0, 2 or any other index turns the flag off.
    if (animator) animator->SetBool(nameIsOnBool, newMode == 1);
}

void NeedLevelNotificator::Describe(TypeBuilder<NeedLevelNotificator>& type) {
    type.Base<Component>()
        .Field("button", &NeedLevelNotificator::button)
        .Field("level", &NeedLevelNotificator::level)
        .Field("message", &NeedLevelNotificator::message);
}

void NeedLevelNotificator::OnCreate() {
    // The button must be known before the next line subscribes to it.
    if (!button) button = Find<Button>();
    button->OnClick.Add<&NeedLevelNotificator::SendMessage>(this);
}

// The level is passed to the message as text: with level 5, its argument is "5".
void NeedLevelNotificator::SendMessage() { SoaringText::Show(message.Get({std::to_string(level)}), 2.5f); }

}  // namespace Tolvar::SDK
