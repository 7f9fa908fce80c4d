#pragma once

#include "gui/indicators/ResourceIndicator.h"
#include "items/payment/PaymentTag.h"

namespace Tolvar::SDK {

class ItemData;
class Player;
class RenewableItemBase;

/// Shows the count of a renewable item and the time until its next unit, and sells the missing units. It hides itself
/// if the item isn't renewable in this scene.
class RenewableItemIndicator final : public ResourceIndicator {
public:
    static void Describe(TypeBuilder<RenewableItemIndicator>& type);

    /// Offers the units that are missing from the maximum.
    void Buy() { BuyMissing(buyMethodTag); }
    void BuyMissing(const PaymentTag& tag);
    void BuyAmount(double amount, const PaymentTag& tag);

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void UpdateVisibility(Player& player);
    void UpdateValues();
    void UpdateTimeText();

    Ref<ItemData> item;
    Ref<Label> timeText;               // optional
    bool allowOverCapPurchase = true;  // at or above the maximum, offers to fill up to its next multiple
    std::string buyMethodTag;

    Ref<RenewableItemBase> info;
};

}  // namespace Tolvar::SDK
