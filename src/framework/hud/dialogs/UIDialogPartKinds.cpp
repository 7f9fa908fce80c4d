/*
 * Implements the simple dialog parts: text, buttons, the advert button, text input and music. Each
 * Init casts the element to its own kind, and a wrong pairing of part and element throws
 * std::bad_cast. Parts outlive a single dialog, so Init clears old handlers before it adds new
 * ones, and OnDisable drops them again. The button and the input meet in the dialog's MainButton,
 * which the one sets and the other clicks.
 */
#include "hud/dialogs/UIDialogPartKinds.h"

#include "core/data/NumberShortener.h"
#include "core/facades/AdsTolvar.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/widgets/Button.h"
#include "engine/canvas/widgets/TextInput.h"
#include "gui/videos/WatchVideo.h"
#include "hud/dialogs/UIDialog.h"
#include "items/inventory/PlayerItems.h"
#include "sounds/SoundManager.h"

namespace Tolvar::SDK {

void UIDialogText::Describe(TypeBuilder<UIDialogText>& type) {
    type.Name("UIDialogText").Base<UIDialogPart>().Field("Text", &UIDialogText::text);
}

void UIDialogText::Init(UIDialog&, const GUIController::DialogElement& element) {
    text->SetText(dynamic_cast<const GUIController::TextLabel&>(element).Text);
}

// Buttons -------------------------------------------------------------------------------------------------------------

void UIDialogButton::Describe(TypeBuilder<UIDialogButton>& type) {
    type.Name("UIDialogButton")
        .Base<UIDialogPart>()
        .Field("Button", &UIDialogButton::button)
        .Field("Text", &UIDialogButton::text)
        .Field("ItemPanel", &UIDialogButton::itemPanel)
        .Field("ItemIcon", &UIDialogButton::itemIcon)
        .Field("ItemCount", &UIDialogButton::itemCount)
        .Field("face", &UIDialogButton::face)
        .Field("gemFace", &UIDialogButton::gemFace);
}

void UIDialogButton::Init(UIDialog& dialog, const GUIController::DialogElement& element) {
    const auto& data = dynamic_cast<const GUIController::ButtonDefault&>(element);
    button->OnClick.Clear();
    button->OnClick.Add(&dialog, [&dialog, action = data.Action] { dialog.ExecuteAndClose(action); });
    // Lets the action also run when the dialog is closed without a button. A press goes through
    // ExecuteAndClose, which skips these callbacks, so the action doesn't run twice.
    if (data.CallOnClose && data.Action) dialog.CallOnClose(data.Action);
    // Each later button overwrites the earlier one. If a dialog lists Yes, No and a red Delete,
    // the main button ends up as No.
    if (dynamic_cast<const GUIController::ButtonRed*>(&element) == nullptr) dialog.MainButton = button;
    if (text) text->SetText(data.Text);
    if (itemPanel) itemPanel->SetActive(static_cast<bool>(data.Item));
    if (face && gemFace) {
        // Taken once, before the first swap. On later calls the face may still show the gem sprite
        // from the previous dialog.
        if (!normalFace) normalFace = face->GetSprite();
        face->SetSprite(data.Item && data.Item->ID() == Item::GemID() ? gemFace : normalFace);
    }
    if (!data.Item) return;
    if (itemIcon) itemIcon->SetSprite(data.Item->Icon());
    if (itemCount) itemCount->SetText(ToStringShortened(data.Item->Count()));
}

// Releases whatever the click handler has captured.
void UIDialogButton::OnDisable() { button->OnClick.Clear(); }

void UIDialogVideo::Describe(TypeBuilder<UIDialogVideo>& type) {
    type.Name("UIDialogVideo")
        .Base<UIDialogPart>()
        .Field("WatchButton", &UIDialogVideo::watchButton)
        .Field("Icon", &UIDialogVideo::icon)
        .Field("CountText", &UIDialogVideo::countText);
}

void UIDialogVideo::Init(UIDialog& dialog, const GUIController::DialogElement& element) {
    const auto& data = dynamic_cast<const GUIController::ButtonVideo&>(element);
    const Shared<Item>& item = data.Item;
    // The text of this element is the id of the advert, not a caption. The same id is used for the
    // check here and for the viewing below. The coin test comes first, so a coin reward never asks
    // for an advert.
    if ((item && item->ID() == Item::CoinID()) || !AdsTolvar::RewardVideoReady(data.Text)) {
        return GetObject().SetActive(false);
    }
    // The element's own icon wins over the item's. With neither, the sprite is set to null.
    icon->SetSprite(data.Icon || !item ? data.Icon : item->Icon());
    if (countText) countText->SetText(item ? "x" + ToStringShortened(item->Count()) : data.Description);

    // The reward is granted even if the dialog is gone by then.
    const Action<> onWatched(PlayerItems::Current().Get(), [item, action = data.Action] {
        // Item and action are both optional. If both are given, AddItem is called before the
        // action.
        if (item) PlayerItems::Current()->AddItem(*item, nullptr, ProcessMethod::NoCheck);
        if (action) action();
    });
    // Adding doesn't replace a handler, so one left from an earlier Init would start a second
    // video with the same click.
    watchButton->OnClick.Clear();
    watchButton->OnClick.Add(&dialog, [onWatched, id = data.Text] { WatchVideo(id, onWatched); });
}

void UIDialogVideo::OnDisable() { watchButton->OnClick.Clear(); }

// Others --------------------------------------------------------------------------------------------------------------

void UIDialogInput::Describe(TypeBuilder<UIDialogInput>& type) {
    type.Name("UIDialogInput").Base<UIDialogPart>().Field("inputField", &UIDialogInput::inputField);
}

void UIDialogInput::Init(UIDialog& dialog, const GUIController::DialogElement& element) {
    const auto& data = dynamic_cast<const GUIController::TextInput&>(element);
    if (const Ref<Label> placeholder = inputField->Placeholder()) placeholder->SetText(data.Text);
    // The order matters: the old listeners go before the text is emptied and the new ones come
    // after it, so neither dialog takes the reset for something the player typed.
    OnDisable();
    inputField->SetText({});
    inputField->OnChanged.Add(data.OnChange);
    // The main button is looked up on submit rather than now, because a button below the input
    // gets its Init later.
    inputField->OnSubmit.Add(&dialog, [&dialog] {
        if (dialog.MainButton) dialog.MainButton->Click();
    });
    inputField->TakeFocus();
}

void UIDialogInput::OnDisable() {
    inputField->OnChanged.Clear();
    inputField->OnSubmit.Clear();
}

void UIDialogSound::Describe(TypeBuilder<UIDialogSound>& type) { type.Name("UIDialogSound").Base<UIDialogPart>(); }

void UIDialogSound::Init(UIDialog&, const GUIController::DialogElement& element) {
    SoundManager::ChangeMusic(dynamic_cast<const GUIController::SoundPart&>(element).SoundId);
    // Remembers that this part changed the music, so the next OnDisable ends it and a further one
    // does nothing.
    isPlaying = true;
}

// An unused part is enabled for a moment when the next dialog opens. It must leave the music alone.
void UIDialogSound::OnDisable() {
    if (std::exchange(isPlaying, false)) SoundManager::ChangeMusic();
}

}  // namespace Tolvar::SDK
