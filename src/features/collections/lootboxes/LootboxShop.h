#pragma once

#include "gui/binding/BDItem.h"
#include "gui/binding/BDList.h"
#include "gui/binding/BindableGUIItem.h"
#include "gui/binding/BindLabel.h"
#include "itemgui/lootboxes/ICollectionLootbox.h"

namespace Tolvar::SDK {

class EntityCollections;
class GUIList;
class ItemPrefab;
class TaskData;
class UILootboxView;

/// A list item that shows one number, such as a probability.
class GUINumber final : public BindableGUIItem<float> {
public:
    static void Describe(TypeBuilder<GUINumber>& type);

    BDNumber Number;  // Bound views find it as "Value".

private:
    void ApplyData(const float& number) override { Number.SetValue(number); }
};

/// One lootbox in the shop: its price, what it may contain, and the action that buys and opens it.
class UICollectionLootboxItem final : public GUIItem {
public:
    static void Describe(TypeBuilder<UICollectionLootboxItem>& type);

    enum class CollectionLootboxMode { Ads, Pay, CannotPay, AdsNotReady };

    /// The price.
    BDItem LootboxItem;
    /// This follows neither the inventory nor the videos; it is set by Init.
    BDEnum<CollectionLootboxMode> ShowPriceMode;
    /// Empty if the box has no record or no generator.
    BDAction Buy;
    BDSprite LootboxIcon;
    BDString Description;
    BDNumber ItemDropCount;
    /// The share of each group of the generator's rewards, in percent.
    BDList<float> DropProbability;

    using GUIItem::Init;
    void Init(const Shared<ICollectionLootbox>& lootbox);

    /// Opens a box whose price has been paid. Returns false if there is no such box.
    static bool TryBuyAndOpen(int lootboxId);

private:
    void ShowContents(const TaskData& generator);
    void Purchase();

    Shared<ICollectionLootbox> data;
};

/// Fills a list with the lootboxes of the player's collections, whenever it is shown or its window opens.
class UIBuyCollectionLootboxProvider final : public Component {
public:
    static void Describe(TypeBuilder<UIBuyCollectionLootboxProvider>& type);

    void Process();

    void OnStart() override;
    void OnEnable() override { Process(); }

private:
    void ShowTickets(const EntityCollections& entity) const;

    Ref<GUIList> lootboxesList;
    Ref<ItemPrefab> tickets;  // optional; the item that can be exchanged for a box, with its count
    int showCount = -1;       // the index of the last box to show, or -1 for all
    bool showAll = false;     // also the boxes that can't be bought
};

/// Shows the animated picture of the bound lootbox as a child of its object.
class BindCollectionLootbox final : public BindLabel<Shared<ICollectionLootbox>, Component> {
public:
    static void Describe(TypeBuilder<BindCollectionLootbox>& type);

    void PlayOpen();

    void OnDisable() override;

private:
    void Render() override;
    void CleanUp();

    Ref<UILootboxView> lootboxView;
};

}  // namespace Tolvar::SDK
