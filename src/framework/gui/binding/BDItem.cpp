/*
 * Splits an item into observable properties that views can bind to. SetValue fills them all from
 * one item, so they are snapshots and don't follow later changes by themselves.
 */
#include "gui/binding/BDItem.h"

#include <fmt/format.h>

#include "engine/drawing/Sprite.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void BDItem::Describe(TypeBuilder<BDItem>& type) {
    type.Property("Icon", &BDItem::Icon)
        .Property("Name", &BDItem::Name)
        .Property("Count", &BDItem::Count)
        .Property("IsEnought", &BDItem::IsEnought);
}

// Describing the type here lets key paths find its properties without a registration.
BDItem::BDItem() : BindingDataType(MakeShared<Item>()) { Type::Of<BDItem>(); }

BDItem::BDItem(Shared<Item> item) : BDItem() { SetValue(std::move(item)); }

void BDItem::SetValue(Shared<Item> item) {
    const Ref<ItemData> data = item ? item->Data() : nullptr;
    const Ref<PlayerItems> inventory = PlayerItems::Current();
    // Copied rather than moved, because the lines below still read the item.
    BindingDataType::SetValue(item);
    Icon.SetValue(data ? item->Icon() : nullptr);
    // An item without a record shows its ID, as in "NULL (wood)" for the ID "wood"; no item gives
    // "NULL ()".
    Name.SetValue(data ? data->Name() : item ? fmt::format("NULL ({})", item->ID()) : "NULL ()");
    Count.SetValue(item ? item->Count() : 0);
    // No item counts as enough, but an item without a current inventory doesn't.
    IsEnought.SetValue(!item || (inventory && inventory->NotEnought(*item) == 0));
}

void BDItem::Read(bool& result) const { result = Value() && Value()->Data() && Value()->Count() > 0; }

}  // namespace Tolvar::SDK
