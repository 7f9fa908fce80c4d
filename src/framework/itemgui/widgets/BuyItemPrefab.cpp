/*
 * Shows how much of a required item the player has and sells the missing part. The Init that takes
 * an item stores the purchase request and passes the needed and owned counts to the other Init,
 * which sets the mode and price. Both buttons lead to BuyItem, which uses the stored request.
 */
#include "itemgui/widgets/BuyItemPrefab.h"

#include "core/data/NumberShortener.h"
#include "engine/canvas/Label.h"
#include "engine/canvas/widgets/Button.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void BuyItemPrefab::Describe(TypeBuilder<BuyItemPrefab>& type) {
    type.Name("BuyItemPrefab")
        .Base<MarkedItemPrefab>()
        .Field("BuyItemButton", &BuyItemPrefab::buyItemButton)
        .Field("BuyItemAltButton", &BuyItemPrefab::buyItemAltButton)
        .Field("Price", &BuyItemPrefab::price);
}

void BuyItemPrefab::OnCreate() {
    MarkedItemPrefab::OnCreate();
    for (const Ref<Button>& button : {buyItemButton, buyItemAltButton}) {
        if (button) button->OnClick.Add<&BuyItemPrefab::BuyItem>(this);
    }
}

void BuyItemPrefab::Init(const Shared<Item>& item, Action<> newOnBuy, const Ref<SceneObject>& object,
                         const PaymentTag& tag) {
    // Drops the previous request first, so that a card initialised with no item keeps no old
    // callback.
    request = {};
    if (!item) return Init(Ref<DatabaseEntry>());
    request = {item->Count(), std::move(newOnBuy), object, tag};
    Init(item->Data(), item->Count(), PlayerItems::Current()->ItemCount(item->ID()));
}

void BuyItemPrefab::Init(const Ref<DatabaseEntry>& newEntry, double needed, double owned) {
    MarkedItemPrefab::Init(newEntry, needed, owned);
    const Ref<ItemData> item = EntryItem();
    if (!item || owned >= needed) return;  // The card already shows the check mark.
    SetMode(item->Settings().IsCurrency ? ItemMode::Currency : ItemMode::TaskNotComplete);
    // Prices the shortage alone: with 10 needed and 4 owned, the label shows the price of 6.
    if (price) price->SetText(ToStringShortened(GamePricing::ItemPrice(Item(item, needed - owned))));
}

void BuyItemPrefab::BuyItem() {
    const Ref<ItemData> item = EntryItem();
    if (!item) return;
    // Currencies open the bank instead, and the stored callback isn't passed on.
    if (item->Settings().IsCurrency) return Payment::ShowBank(item->ID(), 0, nullptr);
    const Request bought = request;  // Copied, because the purchase may reinitialise this card.
    if (PlayerItems::Current()->ItemCount(item->ID()) >= bought.count) return;  // Ignore a second tap.
    // Passes the full required count, not the difference used for the price label.
    Payment::PurchaseShortage({MakeShared<Item>(item, bought.count)}, bought.onBuy, {}, bought.tag, bought.object.Get(),
                              false);
}

}  // namespace Tolvar::SDK
