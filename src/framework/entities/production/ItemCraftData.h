#pragma once

#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// A recipe: what is made, of what, and how long that takes.
///
/// `{ "item": "items#bread", "components": ["items#flour 2"], "time": 60 }`
class ItemCraftData final : public Counted {
public:
    static void Describe(TypeBuilder<ItemCraftData>& type);

    ItemCraftData() = default;
    /// Of the level of the item's record, as below.
    explicit ItemCraftData(const SDK::Item& item);
    explicit ItemCraftData(const Ref<ItemData>& data);

    ItemLight Item;
    std::vector<ItemLight> Components;
    /// In seconds. Nobody is told of a recipe with a negative one.
    int Time = 0;
    /// From which the player may use it.
    int Level = 1;

    /// What it takes, to be checked and paid.
    ItemList Price() const { return ItemLight::AsItems(Components); }
};

}  // namespace Tolvar::SDK
