#pragma once

#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// A recipe: the product, its ingredients and the production time.
///
/// `{ "item": "items#bread", "components": ["items#flour 2"], "time": 60 }`
class ItemCraftData final : public Counted {
public:
    static void Describe(TypeBuilder<ItemCraftData>& type);

    ItemCraftData() = default;
    /// These two constructors take `Level` from the item's record.
    explicit ItemCraftData(const SDK::Item& item);
    explicit ItemCraftData(const Ref<ItemData>& data);

    ItemLight Item;
    std::vector<ItemLight> Components;
    /// The production time in seconds. A negative time hides the recipe from the player.
    int Time = 0;
    /// The player level that unlocks the recipe.
    int Level = 1;

    /// Returns the ingredients as a list that can be checked and paid.
    ItemList Price() const { return ItemLight::AsItems(Components); }
};

}  // namespace Tolvar::SDK
