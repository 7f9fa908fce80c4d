/*
 * Turns entries whose counts are formulas into plain items, with the counts that the given
 * arguments yield.
 */
#include "items/stacks/ItemDynamic.h"

#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

void ItemDynamic::Describe(TypeBuilder<ItemDynamic>& type) {
    type.Field("data", &ItemDynamic::data).Field("count", &ItemDynamic::count);
}

double ItemDynamic::GetCount(Expression::Args arguments) const { return RoundEven(count.Evaluate(arguments)); }

ItemList ItemDynamic::AsItems(const std::vector<ItemDynamic>& list, Expression::Args arguments) {
    ItemList items;
    items.reserve(list.size());
    for (const ItemDynamic& item : list) items.push_back(item.AsItem(arguments));
    return items;
}

// Shows the formula itself, since there are no arguments to evaluate it with; the item with count
// 0 only supplies the name.
std::string ItemDynamic::ToString() const { return Item(data, 0).Name() + " x" + count.Formula(); }

}  // namespace Tolvar::SDK
