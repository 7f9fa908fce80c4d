/*
 * Charges the player for a list of items and, if something is missing, opens the bank, sells the
 * shortage for gems or asks for confirmation first. Pay, PayWithHelp and PurchaseShortage merge
 * the price, compare it with the inventory and send missing currencies to the bank before they
 * consider gems. An accepted dialog runs the payment again, so the shortage reflects the inventory
 * at that moment. The functions share the pending request, the bank interceptors and the time of
 * the last gem purchase, which Reset clears together.
 */
#include "items/payment/Payment.h"

#include <algorithm>

#include "core/runtime/Deadline.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

StaticEvent<const Payment::Shortage&> Payment::OnConfirmationRequested, Payment::OnHelpRequested;
StaticEvent<const Payment::Confirmation&> Payment::OnConfirmPaymentRequested, Payment::OnPaymentComplete;
StaticEvent<int> Payment::OnBankWindowRequested;
StaticEvent<const Payment::BankRequest&> Payment::OnBankWindowRequestedFull;
StaticEvent<const std::string&, const Item&> Payment::OnSuccessfulPayment, Payment::OnShowBank;

namespace {

constexpr double PaidSeconds = 0.5;

struct Interceptor {
    Payment::BankInterceptor action;
    DelayPriority priority;
};
// Sorted from the highest priority to the lowest; ShowBank relies on this order.
std::vector<Interceptor> interceptors;

/// A payment that waits for the player's answer to a dialog.
struct Request : Counted {
    Request(ItemList list, Action<> onAccept, Action<> onDecline, PaymentTag label, const Payment::Options& options)
        : items(std::move(list)),
          accepted(std::move(onAccept)),
          declined(std::move(onDecline)),
          tag(std::move(label)),
          object(options.object),
          displayType(options.displayType) {}

    ItemList items;
    Action<> accepted, declined;
    PaymentTag tag;
    Ref<SceneObject> object;
    DisplayType displayType;
    // Cleared by the first answer, so a second click or a late decline does nothing.
    bool isOpen = true;

    // Recomputes the shortage, which may have changed since the dialog opened. Takes nothing if the requester has been
    // destroyed.
    void Pay(bool showBuyDialog) {
        // Must come before isOpen is cleared, because Decline returns early on a closed request
        // and would then not call `declined`.
        if (accepted && !accepted.IsLiving()) return Decline();
        if (!std::exchange(isOpen, false)) return;
        Payment::Pay(items, accepted, declined, tag, {object.Get(), showBuyDialog, displayType});
    }
    void Decline();
};
// The request of the latest shortage dialog. Each new Pay drops it, so item changes refresh only
// the newest dialog.
Shared<Request> pending;
double paidUntil = 0;

void Call(const Action<>& action) {
    if (action) action();
}

void Request::Decline() {
    if (!std::exchange(isOpen, false)) return;
    // A newer request may have taken this place, and it must stay. Clearing comes before the
    // callback, which may itself start a payment.
    if (pending == this) pending = nullptr;
    Call(declined);
}

// Merges duplicate entries, because the inventory checks each entry separately. A negative price, which is how a
// free speed-up is expressed, is dropped.
ItemList Merged(const ItemList& items) {
    ItemList merged;
    // With 4 in stock, two entries of 3 would each pass alone; merged into 6, they show a shortage
    // of 2.
    AddItemsToListWithoutDuplicates(items, merged);
    std::erase_if(merged, [](const Shared<Item>& item) { return item->Count() < 0; });
    return merged;
}

bool IsCurrency(const Item& item) { return item.Data() && item.Data()->Settings().IsCurrency; }

// Currencies aren't sold for gems, so this opens the bank for the last missing currency.
bool NeedsBank(const ItemList& missing, SceneObject* object) {
    const auto currency =
        std::find_if(missing.rbegin(), missing.rend(), [](const auto& item) { return IsCurrency(*item); });
    if (currency == missing.rend()) return false;
    Payment::ShowBank((*currency)->ID(), (*currency)->Count(), object);
    return true;
}

Item PriceOf(const ItemList& missing) { return {Item::Gem(), GamePricing::ItemPrice(missing)}; }

void Report(const StaticEvent<const std::string&, const Item&>& event, const PaymentTag& tag, const Item& price) {
    if (tag.GetTag().empty()) Log::Warning("Payment tag is null or empty.");
    event.Raise(tag.GetTag().empty() ? "undefined" : tag.GetTag(), price);
}

// Takes the gems, delivers the purchase and reports it. Opens the bank if the player lacks the gems.
template<class F>
void Buy(const Item& price, const Action<>& declined, const PaymentTag& tag, SceneObject* object, F&& handOver) {
    PlayerItems& items = *PlayerItems::Current();
    if (items.CanRemoveItem(price)) {
        // Set before the gems are removed, so code that runs during the removal already sees
        // DidPaid return true.
        paidUntil = Time::Now() + PaidSeconds;
        items.RemoveItem(price, object);
        handOver(items);
        Report(Payment::OnSuccessfulPayment, tag, price);
    } else {
        // The bank is asked for the missing gems only: at a price of 30 with 12 held, that is 18.
        Payment::ShowBank(price.ID(), items.NotEnought(price), object);
        Call(declined);
        Report(Payment::OnShowBank, tag, price);
    }
}

// Refreshes the open shortage dialog when one of its items changes.
void HandleItemsUpdate(const ItemChange& change) {
    const int id = change.id;
    if (!pending || std::ranges::none_of(pending->items, [&](const auto& item) { return item->ID() == id; })) return;
    // The copy keeps the request alive, since Pay resets `pending` while the request is still
    // running. If the items now suffice, the payment completes; otherwise a confirmation with the
    // new shortage is requested.
    Shared(pending)->Pay(true);
}

}  // namespace

void Payment::Reset() {
    interceptors.clear();
    pending = nullptr;
    paidUntil = 0;
}

bool Payment::DidPaid() { return Time::Now() < paidUntil; }

void Payment::Pay(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag, Options options) {
    pending = nullptr;
    const ItemList price = Merged(items);
    const ItemList missing = PlayerItems::Current()->NotEnought(price);
    const Ref<SceneObject> object = options.object;
    if (missing.empty()) {
        PlayerItems::Current()->RemoveItems(price, options.object, options.displayType);
        // Raised when the items are gone but before `accepted` runs, so listeners act ahead of the
        // purchase's own effects.
        OnPaymentComplete.Raise({price, accepted, declined, tag});
        Call(accepted);
        // Only a price of gems alone counts as gem spending here; Buy reports the gems paid for a
        // shortage itself.
        if (price.size() == 1 && price[0]->ID() == Item::GemID()) Report(OnSuccessfulPayment, tag, *price[0]);
    } else if (NeedsBank(missing, options.object)) {
        // The payment isn't resumed after the bank; the requester has to start it again.
        Call(declined);
    } else if (!options.showBuyDialog) {
        Buy(PriceOf(missing), declined, tag, options.object, [&](PlayerItems& inventory) {
            for (const Shared<Item>& item : price) {
                // The gems cover only the shortage, so what the player does have is taken too. For
                // a price of 10 with 7 held, gems pay for 3 and the 7 are removed.
                inventory.RemoveItem(item->ID(), std::min(inventory.ItemCount(item->ID()), item->Count()),
                                     object.Get());
            }
            OnPaymentComplete.Raise({price, accepted, declined, tag});
            Call(accepted);
        });
    } else {
        const auto request = MakeShared<Request>(price, accepted, declined, tag, options);
        pending = request;
        // Removing the handler first keeps a single subscription, however many dialogs have been
        // opened.
        PlayerItems::OnGlobalItemsUpdate.Remove<&HandleItemsUpdate>();
        PlayerItems::OnGlobalItemsUpdate.Add<&HandleItemsUpdate>();
        // Repeats the whole check without a dialog, so the gem price may differ from the one shown
        // if the inventory has changed.
        const Action<> accept(request.Get(), [request] { request->Pay(false); });
        const Action<> decline(request.Get(), [request] { request->Decline(); });
        OnConfirmationRequested.Raise({{missing, accept, decline, tag}, PriceOf(missing).Clone()});
    }
}

void Payment::Pay(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                  SceneObject* object) {
    // The size is tested first, so an empty list doesn't reach items[0].
    const bool isMoney = items.size() == 1 && IsCurrency(*items[0]);
    Pay(items, std::move(accepted), std::move(declined), tag, {object, !isMoney});
}

void Payment::Pay(const Item& item, Action<> accepted, Action<> declined, const PaymentTag& tag, SceneObject* object) {
    Pay(ItemList{item.Clone()}, std::move(accepted), std::move(declined), tag, object);
}

void Payment::PaySpeedUp(const Deadline& wait, Action<> finish, const PaymentTag& tag, SceneObject* object,
                         bool isFree) {
    // When the wait is already over, neither payment nor `finish` runs.
    if (wait.IsOver()) return;
    // A free speed-up still goes through Pay, with 0 gems, so `finish` is called along the same
    // path as a paid one.
    const double price = isFree ? 0 : GamePricing::SpeedUpPrice(wait.SecondsLeft());
    Pay(Item(Item::Gem(), price), std::move(finish), {}, tag, object);
}

void Payment::PayWithHelp(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                          SceneObject* object, const std::string& helpTargetId) {
    const ItemList price = Merged(items);
    const ItemList missing = PlayerItems::Current()->NotEnought(price);
    if (missing.empty()) {
        PlayerItems::Current()->RemoveItems(price, object);
        Call(accepted);
    } else if (NeedsBank(missing, object)) {
        Call(declined);
    } else {
        // Nothing has been taken at this point. The listeners receive both callbacks and decide
        // which one to call.
        OnHelpRequested.Raise({{missing, accepted, declined, tag}, PriceOf(missing).Clone(), object, helpTargetId});
    }
}

void Payment::PurchaseShortage(const ItemList& items, Action<> accepted, Action<> declined, const PaymentTag& tag,
                               SceneObject* object, bool showBuyDialog) {
    const ItemList price = Merged(items);
    const ItemList missing = PlayerItems::Current()->NotEnought(price);
    if (missing.empty()) {
        // Unlike Pay, this takes no items: it only makes sure that the player holds them.
        Call(accepted);
    } else if (NeedsBank(missing, object)) {
        Call(declined);
    } else if (!showBuyDialog) {
        Buy(PriceOf(missing), declined, tag, object, [&](PlayerItems& inventory) {
            // Only the shortage is added: for a price of 10 with 7 held, 3 arrive. NoCheck lets
            // paid items in even when the storage is full.
            inventory.AddItems(missing, nullptr, ProcessMethod::NoCheck, DisplayType::Hidden);
            Call(accepted);
        });
    } else {
        const auto buy = [=, place = Ref(object)] {
            // If the requester is gone, the purchase is declined before any gems are taken.
            if (accepted && !accepted.IsLiving()) return Call(declined);
            // Passes the full price rather than the old shortage, so the missing amount is worked
            // out again.
            PurchaseShortage(price, accepted, declined, tag, place.Get(), false);
        };
        OnConfirmationRequested.Raise({{missing, Action<>(nullptr, buy), declined, tag}, PriceOf(missing).Clone()});
    }
}

// The bank ----------------------------------------------------------------------------------------------------------

void Payment::AddBankInterceptor(BankInterceptor action, DelayPriority priority) {
    // Finds the first lower priority, so a new interceptor goes behind those of equal priority.
    const auto next = std::ranges::find_if(interceptors, [&](const auto& other) { return other.priority < priority; });
    interceptors.insert(next, {std::move(action), priority});
}

void Payment::RemoveBankInterceptor(const BankInterceptor& action) {
    const auto found = std::ranges::find(interceptors, action, &Interceptor::action);
    if (found != interceptors.end()) interceptors.erase(found);
}

void Payment::ShowBank(int itemId, double count, SceneObject* object, const PaymentTag&) {
    const Ref<SceneObject> place = object;
    // Iterates over a copy, because an interceptor may add or remove interceptors while it runs.
    for (const Interceptor& interceptor : std::vector(interceptors)) {
        bool isDone = false;
        // An interceptor whose call fails under Guard is removed, and the next one gets its turn.
        if (!Guard(nullptr, [&] { isDone = interceptor.action(itemId, count, place); })) {
            RemoveBankInterceptor(interceptor.action);
        }
        // The first interceptor that returns true handles the request, and the bank window events
        // aren't raised.
        if (isDone) return;
    }
    OnBankWindowRequested.Raise(itemId);
    OnBankWindowRequestedFull.Raise({itemId, count, place});
}

}  // namespace Tolvar::SDK
