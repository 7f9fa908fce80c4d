/*
 * Sells a chosen amount of one item for coins. Init picks the item and a starting amount; the up
 * and down steps and the slider then go through SetCount, which clamps the amount and refreshes
 * the texts and the slider together. SaleItem trades that amount for coins and closes the window.
 * Init has to come first, since without a selected item no amount can be set or sold.
 */
#include "itemgui/storage/UISaleItem.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/Label.h"
#include "engine/math/Rounding.h"
#include "gui/sliders/SliderTrack.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void UISaleItem::Describe(TypeBuilder<UISaleItem>& type) {
    type.Name("UISaleItem")
        .Base<WindowBase>()
        .Field("itemImage", &UISaleItem::itemImage)
        .Field("itemForLoadText", &UISaleItem::itemForLoadText)
        .Field("priceText", &UISaleItem::priceText)
        .Field("nameText", &UISaleItem::nameText)
        .Field("slider", &UISaleItem::slider)
        .Field("sellPriceMultiplier", &UISaleItem::sellPriceMultiplier)
        .Operation("Up", &UISaleItem::Up)
        .Operation("Down", &UISaleItem::Down)
        .Operation("SaleItem", &UISaleItem::SaleItem);
}

void UISaleItem::OnCreate() {
    if (slider) slider->OnMoved.Add<&UISaleItem::SetShare>(this);
}

void UISaleItem::Init(const ItemData& item) {
    selectedItem = &item;
    itemImage->SetSprite(item.Icon());
    if (nameText) nameText->SetText(ExLocalization::CapitalLocalize(item.Name()));
    // Half is rounded down, then raised to at least 1 by SetCount: owning 5 presets 2, owning 1
    // presets 1.
    SetCount(std::trunc(Owned() / 2));
}

double UISaleItem::Owned() const { return PlayerItems::Current()->ItemCount(selectedItem->ID()); }

void UISaleItem::SetCount(double count) {
    if (!selectedItem) return;
    const double owned = Owned();
    // The upper bound is applied last, so owning 0 gives 0 rather than 1.
    countOnSale = std::min(std::max(count, 1.0), owned);
    itemForLoadText->SetText(ToStringShortened(countOnSale) + "/" + ToStringShortened(owned));
    priceText->SetText(ToStringShortened(GetSellPrice(*selectedItem, countOnSale)));
    if (slider) slider->SetValue(owned > 0 ? static_cast<float>(countOnSale / owned) : 0);
}

void UISaleItem::SetShare(float share) {
    if (selectedItem) SetCount(RoundEven(share * Owned()));
}

double UISaleItem::GetSellPrice(const ItemData& item, double count) const {
    // Rounding happens per unit, before multiplying: a price of 3 with a multiplier of 0.5 gives 2
    // per unit, so 4 units bring 8, not 6.
    return std::ceil(item.BasicPrice * sellPriceMultiplier) * count;
}

void UISaleItem::SaleItem() {
    if (selectedItem) {
        PlayerItems& items = *PlayerItems::Current();
        const double price = GetSellPrice(*selectedItem, countOnSale);
        // Coins are added after the removal has succeeded; if it fails, nothing is paid.
        if (items.RemoveItem(selectedItem->ID(), countOnSale, &GetObject())) {
            items.AddItem(Item::CoinID(), price, &GetObject(), ProcessMethod::NoCheck);
        }
    }
    Close();
}

}  // namespace Tolvar::SDK
