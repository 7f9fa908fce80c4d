/*
 * Registers the recipe's data fields and builds recipes directly from an item, whose record
 * supplies the level.
 */
#include "entities/production/ItemCraftData.h"

namespace Tolvar::SDK {

void ItemCraftData::Describe(TypeBuilder<ItemCraftData>& type) {
    type.Name("Tolvar.SDK.ItemCraftData")
        .Field("item", &ItemCraftData::Item)
        .Field("components", &ItemCraftData::Components)
        .Field("time", &ItemCraftData::Time)
        .Field("level", &ItemCraftData::Level);
}

ItemCraftData::ItemCraftData(const SDK::Item& item) : ItemCraftData(item.Data()) {
    if (Item.data) Item.count = item.Count();
}

// Without a record the level is 1, and the count starts at 0.
ItemCraftData::ItemCraftData(const Ref<ItemData>& data) : Item{data, 0}, Level(data ? data->Level() : 1) {}

}  // namespace Tolvar::SDK
