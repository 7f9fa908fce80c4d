#pragma once

#include "hud/dialogs/UIDialogPreset.h"
#include "items/payment/Payment.h"
#include "items/payment/PaymentTag.h"

namespace Tolvar::SDK {

/// Offers to buy the items that are missing for a payment. The dialog follows inventory changes, and the payment goes
/// through as soon as the last missing item arrives.
class NeedResourcePreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<NeedResourcePreset>& type);

    void OnCreate() override;

private:
    void NeedResources(const Payment::Shortage& shortage);
    /// `needed` is the full requirement, including what the player already owns.
    void Show(const ItemList& needed, const Action<>& accept, const Action<>& decline, const PaymentTag& tag);
    Shared<Item> ItemForAdvert(const ItemList& missing) const;
    static void OnPaymentSuccess();

    bool useAdLimitations = false;
    int maxPriceForAd = 0;  // In gems.
};

}  // namespace Tolvar::SDK
