/*
 * Answers payment confirmation requests with a dialog that lists the price.
 */
#include "hud/dialogs/ConfirmPaymentPreset.h"

#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void ConfirmPaymentPreset::Describe(TypeBuilder<ConfirmPaymentPreset>& type) {
    type.Name("Tolvar.SDK.GUI.ConfirmPaymentPreset")
        .Base<UIDialogPreset>()
        .Field("messageText", &ConfirmPaymentPreset::messageText);
}

void ConfirmPaymentPreset::OnCreate() {
    Payment::OnConfirmPaymentRequested.Add<&ConfirmPaymentPreset::ShowConfirmationWindow>(this);
}

void ConfirmPaymentPreset::ShowConfirmationWindow(const Payment::Confirmation& request) {
    GUIController::Elements elements;
    // Comes before the items are pushed, so that an element added for the caption stands above
    // them.
    const std::string caption = AddCaption(elements, messageText.Text());
    elements.push_back(GUIController::AddItemsList(caption, request.items));
    AddAnswer(elements, request.accept);
    // The decline callback becomes the cancel action, which UIDialog runs when the window closes
    // without an accepted answer.
    GUIController::ShowDialog(titleText.Text(), elements, request.decline);
}

}  // namespace Tolvar::SDK
