#pragma once

#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

/// Shows a price and asks the player to accept or decline it.
class ConfirmPaymentPreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<ConfirmPaymentPreset>& type);

    void OnCreate() override;

private:
    void ShowConfirmationWindow(const ItemList& items, const Action<>& accept, const Action<>& decline);

    StringLocale messageText = "req_items";
};

}  // namespace Tolvar::SDK
