#pragma once

#include "items/stacks/Item.h"
#include "items/stacks/ItemTextKind.h"

namespace Tolvar::SDK {

/// An item and a fixed count. In content it is written as "items#wood 5", or "items#axe" for a count of 1.
struct ItemLight {
    static void Describe(TypeBuilder<ItemLight>& type);

    Ref<ItemData> data;
    double count = 1;

    int ID() const { return data ? data->ID() : Item::NoID; }
    double Weight() const { return ItemData::WeightGet(data, count); }
    /// Returns a new Item, which the caller may modify.
    Shared<Item> AsItem() const { return MakeShared<Item>(data, count); }
    static ItemList AsItems(const std::vector<ItemLight>& list);
};

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::ItemLight> {
    static constexpr Tolvar::SDK::ItemTextKind Kind{&Type::Of<Tolvar::SDK::ItemLight>};
};
