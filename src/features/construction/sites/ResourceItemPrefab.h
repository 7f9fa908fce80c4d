#pragma once

#include "gui/binding/BDItem.h"
#include "itemgui/widgets/ItemPrefabCustom.h"

namespace Tolvar::SDK {

class IConstructionSite;

/// A row of the construction window. It shows how much of one item the site and the player have together, and its
/// button delivers the item or buys what is missing.
///
/// Its modes are named "Deposit", "Completed", "BuyItems" and "BuyCoins". In its `mask`, "{0}" is the text colour as
/// six hex digits, "{1}" is the amount at hand and "{2}" is the price.
class ResourceItemPrefab final : public ItemPrefabCustom {
public:
    static void Describe(TypeBuilder<ResourceItemPrefab>& type);

    BDAction AddResource;
    BDItem GemPrice;

private:
    void ApplyDataContext(const Value& data) override;
    /// Returns the site of the window that holds this row.
    Ref<IConstructionSite> Site() const;
    void ShowItem(const Ref<ItemData>& item);
    void Deliver();

    std::string paymentTag = "construct";
    bool badColorOnNotEnough = false;
};

}  // namespace Tolvar::SDK
