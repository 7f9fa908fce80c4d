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

void ConfirmPaymentPreset::ShowConfirmationWindow(const ItemList& items, const Action<>& accept,
                                                  const Action<>& decline) {
    GUIController::Elements elements;
    const std::string caption = AddCaption(elements, messageText.Text());
    elements.push_back(GUIController::AddItemsList(caption, items));
    AddAnswer(elements, accept);
    GUIController::ShowDialog(titleText.Text(), elements, decline);
}

}  // namespace Tolvar::SDK
