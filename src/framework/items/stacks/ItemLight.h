#pragma once

#include "items/stacks/Item.h"
#include "items/stacks/ItemTextKind.h"

namespace Tolvar::SDK {

/// So much of an item, as designers write it: "items#wood 5", or "items#axe" for one.
struct ItemLight {
    static void Describe(TypeBuilder<ItemLight>& type);

    Ref<ItemData> data;
    double count = 1;

    int ID() const { return data ? data->ID() : Item::NoID; }
    double Weight() const { return ItemData::WeightGet(data, count); }
    /// A new one each time: the caller may change it.
    Shared<Item> AsItem() const { return MakeShared<Item>(data, count); }
    static ItemList AsItems(const std::vector<ItemLight>& list);
};

}  // namespace Tolvar::SDK

template<>
struct Engine::FieldTraits<Tolvar::SDK::ItemLight> {
    static constexpr Tolvar::SDK::ItemTextKind Kind{&Type::Of<Tolvar::SDK::ItemLight>};
};
