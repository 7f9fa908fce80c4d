/*
 * Registers the pair's fields and builds new items from whole lists.
 */
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

void ItemLight::Describe(TypeBuilder<ItemLight>& type) {
    // ItemTextKind picks its parts by position, so the item must stay first and the count second.
    type.Field("data", &ItemLight::data).Field("count", &ItemLight::count);
}

ItemList ItemLight::AsItems(const std::vector<ItemLight>& list) {
    ItemList items;
    items.reserve(list.size());
    for (const ItemLight& item : list) items.push_back(item.AsItem());
    return items;
}

}  // namespace Tolvar::SDK
