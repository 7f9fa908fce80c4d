#pragma once

#include "entities/production/ItemCraftData.h"
#include "gui/binding/BDItem.h"
#include "gui/binding/BDList.h"
#include "gui/binding/BindableGUIItem.h"
#include "gui/binding/BindLabel.h"
#include "itemgui/widgets/ItemPrefabCustom.h"

namespace Tolvar::SDK {

/// Shows an item on an ItemPrefabCustom. Without an item, the card switches to `nullMode` if that is set.
class BindItem final : public BindLabel<Shared<Item>, ItemPrefabCustom> {
public:
    static void Describe(TypeBuilder<BindItem>& type);

private:
    void Render() override;

    std::string nullMode;
};

/// A list item that offers its item to bound views as `Item`.
class BDItemPrefab final : public BindableGUIItem<Shared<SDK::Item>> {
public:
    static void Describe(TypeBuilder<BDItemPrefab>& type);

    BDItem Item;

private:
    void ApplyData(const Shared<SDK::Item>& item) override { Item.SetValue(item); }
};

/// A list item that offers the details of a recipe to bound views.
class BDItemCraftData final : public BindableGUIItem<Shared<ItemCraftData>> {
public:
    static void Describe(TypeBuilder<BDItemCraftData>& type);

    BDItem TargetItem;
    BDList<Shared<Item>> Components;
    BDNumber Level;
    /// The production time in seconds.
    BDNumber Time;

    Ref<ItemData> GetItemData() const { return TargetItem.Value() ? TargetItem.Value()->Data() : nullptr; }

private:
    void ApplyData(const Shared<ItemCraftData>& recipe) override;
};

}  // namespace Tolvar::SDK
