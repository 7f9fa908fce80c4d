/*
 * A tutorial step that offers a fixed amount of a currency to the money box, optionally plays a
 * popup for it, and completes within the same call.
 */
#pragma once

#include "items/inventory/PlayerItems.h"
#include "offers/moneybox/MoneyBox.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Puts currency into the money box. It completes even if the box takes nothing.
class TutorialActionMoneyBoxAddCurrency final : public TutorialAction {
public:
    static void Describe(TypeBuilder<TutorialActionMoneyBoxAddCurrency>& type) {
        type.Base<TutorialAction>()
            .Constant("Name", "MoneyBox/AddCurrency")
            .Constant("Description", "Пополнить копилку валютой.")
            .Field("itemId", &TutorialActionMoneyBoxAddCurrency::itemId)
            .Field("count", &TutorialActionMoneyBoxAddCurrency::count)
            .Field("popup", &TutorialActionMoneyBoxAddCurrency::popup);
    }

private:
    void Begin() override {
        // The result is ignored on purpose of flow: a full, missing or different box must not hold
        // up the tutorial.
        MoneyBox::TryAddCurrency(itemId, count);
        // Shows the configured count, before the variant's fill multiplier, and even if the box
        // refused it.
        if (popup) PlayerItems::Current()->EffectPlay(itemId, count, nullptr, DisplayType::Popup, false);
        Complete();
    }

    int itemId = -1;
    double count = 1;
    bool popup = false;
};

}  // namespace Tolvar::SDK
