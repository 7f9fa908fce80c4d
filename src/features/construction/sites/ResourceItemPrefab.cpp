/*
 * Shows one priced item of a construction site as a row and turns its button into a delivery.
 * ApplyDataContext passes the bound item to ShowItem, which weighs the site's deposits against the
 * player's inventory to pick a mode, a colour and a counter, and binds Deliver to the button.
 * Deliver looks up the site and the outstanding amount again when pressed, as both can have
 * changed since the row was drawn.
 */
#include "construction/sites/ResourceItemPrefab.h"

#include "construction/sites/UIConstruction.h"
#include "core/data/NumberShortener.h"
#include "core/data/StringUtils.h"
#include "gui/fonts/FontColorSettings.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

namespace {

/// Returns the gems that buy what the player lacks of the site's outstanding amount.
Shared<Item> ShortagePrice(const IConstructionSite& site, int itemId) {
    // Starts from the outstanding amount, not the full price, so earlier deposits lower the gem
    // cost.
    const Item lacking(itemId, PlayerItems::Current()->NotEnought(itemId, site.Outstanding(itemId)));
    return MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(lacking));
}

}  // namespace

void ResourceItemPrefab::Describe(TypeBuilder<ResourceItemPrefab>& type) {
    type.Name("ResourceItemPrefab")
        .Base<ItemPrefabCustom>()
        .Field("paymentTag", &ResourceItemPrefab::paymentTag)
        .Field("badColorOnNotEnough", &ResourceItemPrefab::badColorOnNotEnough)
        .Property("AddResource", &ResourceItemPrefab::AddResource)
        .Property("GemPrice", &ResourceItemPrefab::GemPrice);
}

Ref<IConstructionSite> ResourceItemPrefab::Site() const {
    const auto window = GetObject().FindAbove<UIConstruction>(Search::All);
    return window ? window->Site() : nullptr;
}

void ResourceItemPrefab::ApplyDataContext(const Value& data) {
    const auto* item = dynamic_cast<const Item*>(data.Target());
    // ShowItem relies on this check, since it dereferences Site() without a test of its own.
    if (item == nullptr || !item->Data() || !Site()) return ItemPrefabCustom::ApplyDataContext(data);
    ShowItem(item->Data());
}

void ResourceItemPrefab::ShowItem(const Ref<ItemData>& item) {
    const IConstructionSite& site = *Site();
    const int id = item->ID();
    const double deposited = site.Deposited(id), outstanding = site.Outstanding(id);
    // Once nothing is outstanding the inventory is left out, so a row paid with exactly 50 reads
    // 50/50 however many more the player holds.
    const double held = outstanding > 0 ? PlayerItems::Current()->ItemCount(id) : 0;
    Color color = FontColorSettings::StandartColor();
    if (outstanding <= 0) {
        SetMode("Completed");
    } else if (held >= outstanding) {
        SetMode("Deposit");
        color = FontColorSettings::GoodColor();
    } else {
        SetMode(id == Item::CoinID() ? "BuyCoins" : "BuyItems");
        if (id != Item::CoinID()) GemPrice.SetValue(ShortagePrice(site, id));
        if (badColorOnNotEnough) color = FontColorSettings::BadColor();
    }
    // With 20 deposited, 30 outstanding and 10 held, this gives 30 at hand and a price of 50.
    const std::string atHand = ToStringShortened(deposited + held), price = ToStringShortened(deposited + outstanding);
    ItemPrefab::Init(
        item, mask.empty() ? atHand + "/" + price : Masked({StringUtils::ColorDigits(color), atHand, price}), color);
    AddResource.SetValue(Bind<&ResourceItemPrefab::Deliver>(this));
}

void ResourceItemPrefab::Deliver() {
    const Ref<IConstructionSite> site = Site();
    if (!site || !site->TakesDeliveries()) return;
    const Item outstanding(EntryID(), site->Outstanding(EntryID()));
    if (PlayerItems::Current()->CanRemoveItem(outstanding)) return site->DepositItem(outstanding.ID());
    // The payment takes what the player has and charges gems for the rest. For a currency, it opens the bank.
    const auto deposit = [site, id = outstanding.ID()] {
        // The payment has already collected the items or their worth in gems, so a paid deposit
        // would charge the player twice.
        if (site) site->DepositItem(id, IConstructionSite::Cost::Free);
    };
    Payment::Pay({outstanding.Clone()}, Action<>(this, deposit), {}, paymentTag,
                 {.object = &GetObject(), .showBuyDialog = false});
}

}  // namespace Tolvar::SDK
