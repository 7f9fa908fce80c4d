#pragma once

#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

/// Shows a price to say yes or no to.
class ConfirmPaymentPreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<ConfirmPaymentPreset>& type);

    void OnCreate() override;

private:
    void ShowConfirmationWindow(const ItemList& items, const Action<>& accept, const Action<>& decline);

    StringLocale messageText = "req_items";
};

}  // namespace Tolvar::SDK
