#pragma once

#include "gui/windows/WindowBase.h"
#include "items/records/ItemData.h"

namespace Engine {
class Image;
class Label;
}  // namespace Engine

namespace Tolvar::SDK {

class SliderTrack;

/// Lets the player choose an amount of an item and sell it. It appears on top of the window that opened it.
class UISaleItem final : public WindowBase {
public:
    static void Describe(TypeBuilder<UISaleItem>& type);

    /// Selects `item`, with the amount preset to half of what the player owns.
    void Init(const ItemData& item);
    void Up() { SetCount(countOnSale + 1); }
    void Down() { SetCount(countOnSale - 1); }
    void SaleItem();
    /// Returns the total in coins. The unit price is rounded up.
    double GetSellPrice(const ItemData& item, double count) const;

    void OnCreate() override;

private:
    void OnClose() override { selectedItem = nullptr; }
    void SetCount(double count);
    void SetShare(float share);
    double Owned() const;

    Ref<Image> itemImage;
    Ref<Label> itemForLoadText, priceText;
    Ref<Label> nameText;  // Optional.
    Ref<SliderTrack> slider;
    float sellPriceMultiplier = 1;

    Ref<const ItemData> selectedItem;
    double countOnSale = 0;
};

}  // namespace Tolvar::SDK
