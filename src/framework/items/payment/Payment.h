#pragma once

#include "core/runtime/DelayPriority.h"
#include "engine/events/Event.h"
#include "items/inventory/DisplayType.h"
#include "items/payment/PaymentTag.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class Deadline;

/// Charges prices to the player. Missing coins or gems open the bank; other missing items are offered for gems. The
/// dialogs are shown by listeners of the events below.
class Payment {
public:
    /// Start-up hook, before the first scene.
    static void Reset();

    /// A request for a dialog. Its listener must call either `accept` or `decline`, once.
    struct Confirmation {
        ItemList items;
        Action<> accept, decline;
        PaymentTag tag;
    };
    /// A confirmation whose `items` are those that the player lacks.
    struct Shortage : Confirmation {
        /// The price of the missing items, in gems.
        Shared<Item> price;
        /// Where the player can get help with finding the items. Only OnHelpRequested sets these.
        Ref<SceneObject> object = {};
        std::string helpTargetId = {};
    };
    struct BankRequest {
        int itemId;
        /// The amount that the player needs.
        double count;
        Ref<SceneObject> object;
    };

    /// Requests a dialog that offers the missing items for gems.
    static StaticEvent<const Shortage&> OnConfirmationRequested;
    /// Requests a dialog that helps to find the missing items.
    static StaticEvent<const Shortage&> OnHelpRequested;
    /// Requests a dialog in which the player confirms a price.
    static StaticEvent<const Confirmation&> OnConfirmPaymentRequested;
    /// Raised with a payment's price and callbacks after its items have been taken.
    static StaticEvent<const Confirmation&> OnPaymentComplete;
    /// Requests the bank window for an item id; the full form also passes the amount needed.
    static StaticEvent<int> OnBankWindowRequested;
    static StaticEvent<const BankRequest&> OnBankWindowRequestedFull;
    /// Raised when gems were paid, and when the player lacked gems, respectively.
    static StaticEvent<const std::string&, const Item&> OnSuccessfulPayment, OnShowBank;

    struct Options {
        SceneObject* object = nullptr;  // where item changes are displayed
        bool showBuyDialog = true;      // if false, missing items are bought without asking
        DisplayType displayType = DisplayType::Normal;
    };
    /// Charges `items`, then calls one of the callbacks, immediately or after a dialog. Either callback may be empty.
    static void Pay(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                    Options options);
    /// Shows the purchase dialog unless the price is a single currency.
    static void Pay(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                    SceneObject* object = nullptr);
    static void Pay(const Item& item, Action<> accepted, Action<> declined, const PaymentTag& tag,
                    SceneObject* object = nullptr);
    /// Charges the gems for skipping the rest of `wait`, then calls `finish`. Does nothing if the wait is over. If the
    /// player lacks the gems, the bank opens and the wait continues. `isFree` makes it a payment of 0 gems.
    static void PaySpeedUp(const Deadline& wait, Action<> finish, const PaymentTag& tag, SceneObject* object,
                           bool isFree = false);
    /// Like Pay, but offers help in finding the missing items instead of selling them.
    static void PayWithHelp(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                            SceneObject* object, const std::string& helpTargetId);
    /// Buys the missing items and adds them to the inventory, without charging `items` themselves.
    static void PurchaseShortage(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                                 SceneObject* object = nullptr, bool showBuyDialog = true);
    static void ConfirmPay(const ItemList& items, Action<> onAccept, Action<> onDecline, const PaymentTag& tag) {
        OnConfirmPaymentRequested.Raise({items, std::move(onAccept), std::move(onDecline), tag});
    }

    static void ShowBank(int itemId, double count, SceneObject* object, const PaymentTag& tag = {});
    /// Called in descending priority before the bank opens. Returns true if it handled the request.
    using BankInterceptor = Action<bool(int, double, Ref<SceneObject>)>;
    static void AddBankInterceptor(BankInterceptor action, DelayPriority priority = {});
    static void RemoveBankInterceptor(const BankInterceptor& action);

    /// Returns true for half a second after a purchase with gems.
    static bool DidPaid();
};

}  // namespace Tolvar::SDK
