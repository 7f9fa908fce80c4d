#pragma once

#include "hud/dialogs/UIDialogPreset.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

/// Shows a price and asks the player to accept or decline it.
class ConfirmPaymentPreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<ConfirmPaymentPreset>& type);

    void OnCreate() override;

private:
    void ShowConfirmationWindow(const Payment::Confirmation& request);

    StringLocale messageText = "req_items";
};

}  // namespace Tolvar::SDK
