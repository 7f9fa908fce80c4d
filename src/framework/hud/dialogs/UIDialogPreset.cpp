/*
 * Supplies the pieces that preset dialogs share: a caption, an answer button with an optional
 * speaker, and the tag for a video button. The methods that add elements append to the caller's
 * list, so the order of the calls is the order on the screen.
 */
#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

void UIDialogPreset::Describe(TypeBuilder<UIDialogPreset>& type) {
    type.Name("UIDialogPreset")
        .Base<Component>()
        .Field("titleText", &UIDialogPreset::titleText)
        .Field("useLabel", &UIDialogPreset::useLabel)
        .Field("useConfirmButton", &UIDialogPreset::useConfirmButton)
        .Field("buttonDefaultText", &UIDialogPreset::buttonDefaultText)
        .Field("useMob", &UIDialogPreset::useMob)
        .Field("mobText", &UIDialogPreset::mobText)
        .Field("videoButtonActionID", &UIDialogPreset::videoButtonActionID);
}

std::string UIDialogPreset::AddCaption(GUIController::Elements& elements, const std::string& caption) const {
    if (!useLabel) return caption;
    // The text element carries the caption from here on, so the list gets an empty one and the
    // words don't appear twice.
    elements.push_back(GUIController::AddTextLabel(caption));
    return {};
}

void UIDialogPreset::AddAnswer(GUIController::Elements& elements, const Action<>& accept,
                               const Shared<Item>& price) const {
    // The configured text and the price go to the default button only.
    elements.push_back(useConfirmButton ? GUIController::AddButtonConfirm(accept)
                                        : GUIController::AddButtonDefault(buttonDefaultText.Text(), accept, price));
    if (useMob) elements.push_back(GUIController::AddMob(mobText.Text()));
}

std::string UIDialogPreset::VideoTag(const PaymentTag& payment) const {
    // A default-constructed tag names no payment, so the bare action id is returned.
    return payment == PaymentTag() ? videoButtonActionID : payment.GetTag(videoButtonActionID);
}

}  // namespace Tolvar::SDK
