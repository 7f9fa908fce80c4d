#pragma once

#include "hud/dialogs/UIDialogPreset.h"
#include "items/payment/PaymentTag.h"

namespace Tolvar::SDK {

/// Offers to buy what is missing for a payment. The dialog goes along with the inventory: when the last missing item
/// arrives, the player simply pays.
class NeedResourcePreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<NeedResourcePreset>& type);

    void OnCreate() override;

private:
    void NeedResources(const ItemList& missing, const Action<>& accept, const Action<>& decline, const Item& price,
                       const PaymentTag& tag);
    /// With all that has to be there, also what the player has of it.
    void Show(const ItemList& needed, const Action<>& accept, const Action<>& decline, const PaymentTag& tag);
    Shared<Item> ItemForAdvert(const ItemList& missing) const;
    static void OnPaymentSuccess();

    bool useAdLimitations = false;
    int maxPriceForAd = 0;  // in gems
};

}  // namespace Tolvar::SDK
