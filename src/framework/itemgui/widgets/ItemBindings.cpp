/*
 * Connects items and recipes to bound views. The two list items publish the data they receive in
 * ApplyData as properties, and BindItem draws such an item on its card.
 */
#include "itemgui/widgets/ItemBindings.h"

#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

void BindItem::Describe(TypeBuilder<BindItem>& type) { type.Base<BindLabel>().Field("nullMode", &BindItem::nullMode); }

void BindItem::Render() {
    // The card offers an "Item" of its own, and showing that one would change it again without end.
    if (BindedObject() == &target->ShownItem()) {
        Log::Error("[BindItem: {}] is bound to its own card. Name the view model as its owner.", Name());
        return;
    }
    // An item without data is treated like no item. If nullMode is blank as well, the card is left
    // unchanged.
    if (const Shared<Item> item = Value(); item && item->Data()) {
        target->Init(item, std::string());
    } else if (!Utf8::Trim(nullMode).empty()) {
        // The card is given a coin item with a count of 0 as a placeholder, and nullMode selects
        // the look.
        target->Init(MakeShared<Item>(Item::Coin(), 0), nullMode);
    }
}

void BDItemPrefab::Describe(TypeBuilder<BDItemPrefab>& type) {
    type.Base<GUIItem>().Property("Item", &BDItemPrefab::Item);
}

void BDItemCraftData::Describe(TypeBuilder<BDItemCraftData>& type) {
    type.Base<GUIItem>()
        .Property("TargetItem", &BDItemCraftData::TargetItem)
        .Property("Components", &BDItemCraftData::Components)
        .Property("Level", &BDItemCraftData::Level)
        .Property("Time", &BDItemCraftData::Time);
}

void BDItemCraftData::ApplyData(const Shared<ItemCraftData>& recipe) {
    // A null recipe resets all four properties, so a reused row keeps nothing of its previous
    // recipe.
    TargetItem.SetValue(recipe ? recipe->Item.AsItem() : nullptr);
    Components.Replace(recipe ? recipe->Price() : ItemList());
    Level.SetValue(recipe ? recipe->Level : 0);
    Time.SetValue(recipe ? recipe->Time : 0);
}

}  // namespace Tolvar::SDK
