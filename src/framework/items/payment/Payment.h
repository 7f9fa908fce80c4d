#pragma once

#include "core/runtime/DelayPriority.h"
#include "engine/events/Event.h"
#include "items/inventory/DisplayType.h"
#include "items/payment/PaymentTag.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// Takes prices from the player. Who lacks coins or gems is sent to the bank; who lacks other items is offered them for
/// gems. Windows are drawn by those who listen.
class Payment {
public:
    /// Start-up hook, before the first scene.
    static void Reset();

    /// Shows what is missing and its price in gems. Calls accept or decline once, and none after the other.
    static StaticEvent<const ItemList&, Action<>, Action<>, const Item&, const PaymentTag&> OnConfirmationRequested;
    /// The same, with the object and the name of what can help to find the items.
    static StaticEvent<const ItemList&, Action<>, Action<>, const Item&, Ref<SceneObject>, const std::string&,
                       const PaymentTag&>
        OnHelpRequested;
    /// Shows a price to say yes or no to.
    static StaticEvent<const ItemList&, Action<>, Action<>, const PaymentTag&> OnConfirmPaymentRequested;
    /// A payment took its items; with its callbacks.
    static StaticEvent<Action<>, Action<>, const PaymentTag&> OnPaymentComplete;
    /// The bank is to open for so many of an item.
    static StaticEvent<int> OnBankWindowRequested;
    static StaticEvent<int, double, Ref<SceneObject>> OnBankWindowRequestedFull;
    /// Gems were paid, and gems were missing.
    static StaticEvent<const std::string&, const Item&> OnSuccessfulPayment, OnShowBank;

    struct Options {
        SceneObject* object = nullptr;  // where changes of items are shown
        bool showBuyDialog = true;      // else what is missing is bought without asking
        DisplayType displayType = DisplayType::Normal;
    };
    /// One of the callbacks runs, now or after a dialog; either may be empty.
    static void Pay(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                    Options options);
    /// The dialog is shown unless the price is one currency.
    static void Pay(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                    SceneObject* object = nullptr);
    static void Pay(const Item& item, Action<> accepted, Action<> declined, const PaymentTag& tag,
                    SceneObject* object = nullptr);
    /// Offers help in finding what is missing, in place of the purchase.
    static void PayWithHelp(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                            SceneObject* object, const std::string& helpTargetId);
    /// Buys only what is missing, and leaves all of it with the player.
    static void PurchaseShortage(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                                 SceneObject* object = nullptr, bool showBuyDialog = true);
    static void ConfirmPay(const ItemList& items, Action<> onAccept, Action<> onDecline, const PaymentTag& tag) {
        OnConfirmPaymentRequested.Raise(items, std::move(onAccept), std::move(onDecline), tag);
    }

    static void ShowBank(int itemId, double count, SceneObject* object, const PaymentTag& tag = {});
    /// Asked before the bank opens, the highest priority first; yes when it dealt with the wish.
    using BankInterceptor = Action<bool(int, double, Ref<SceneObject>)>;
    static void AddBankInterceptor(BankInterceptor action, DelayPriority priority = {});
    static void RemoveBankInterceptor(const BankInterceptor& action);

    /// For half a second after a purchase for gems.
    static bool DidPaid();
};

}  // namespace Tolvar::SDK
