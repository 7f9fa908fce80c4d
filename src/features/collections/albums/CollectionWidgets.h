#pragma once

#include "collections/albums/CollectionsRewardData.h"
#include "collections/albums/ItemCollections.h"
#include "gui/binding/BDList.h"
#include "gui/binding/BDValues.h"
#include "gui/binding/BindableGUIItem.h"
#include "itemgui/widgets/ItemPrefabCustom.h"

namespace Tolvar::SDK {

class GUIList;

/// A goal item or a reward in the row of a collection. The inherited switcher has the modes unknown (0) and known (1).
class ItemCollectionDataView final : public ItemPrefabCustom {
public:
    static void Describe(TypeBuilder<ItemCollectionDataView>& type);

    struct Look {
        bool isKnown = true;
        bool isActive = true;  // Otherwise the icon is grey.
    };
    using ItemPrefabCustom::Init;
    void Init(const Shared<Item>& item, Look look);

    /// Also explains an item that the player doesn't have.
    void OnPointerClick(PointerEvent&) override { ShowHint(); }

private:
    Ref<ModeSwitcher> rarity;  // optional; its modes are named after the rarities
};

/// The row of one collection: its items, its rewards and the button that hands it in.
class UIItemCollectionsView final : public BindableGUIItem<Shared<ItemCollections>> {
public:
    static void Describe(TypeBuilder<UIItemCollectionsView>& type);

    BDString CollectionName;
    BDAction TryTakeReward;

    void UpdateView();
    /// Returns the goal entries in the order in which they are shown.
    std::vector<ItemLight> GetSortedItems() const;

private:
    void ApplyData(const Shared<ItemCollections>&) override { UpdateView(); }
    void TakeReward() { Shared(Data())->TryComplete(); }

    Ref<GUIList> requests, rewards;
    Ref<ModeSwitcher> rewardButtonStatus;  // optional; mode 1 while the collection can be completed
    bool useSorting = false;               // by rarity
};

/// The marker of one bonus on the track.
class UIItemCollectionsAdditionalRewardView final : public BindableGUIItem<Shared<CollectionsRewardData>> {
public:
    static void Describe(TypeBuilder<UIItemCollectionsAdditionalRewardView>& type);

    enum class CompletedStatusEnum { No, Yes };

    BDString RequireCompletedCount;
    BDEnum<CompletedStatusEnum> CompletedStatus;
    BDAction ShowHint;

    void ShowRewardsHint();

private:
    void ApplyData(const Shared<CollectionsRewardData>& bonus) override;
};

/// The card of a collectable item, with a button that buys it for gems while the player has none.
class CollectionItemPrefab final : public ItemPrefab {
public:
    static void Describe(TypeBuilder<CollectionItemPrefab>& type);

    enum class Modes { None, Ready };

    using ItemPrefab::Init;
    /// With Modes::None the item is shown as not yet found, without a count.
    void Init(const Ref<ItemData>& item, Modes shown);
    /// Shows the count that the player owns instead of `label`.
    void Init(const Ref<DatabaseEntry>& record, const std::string& label, std::optional<Color> textColor) override;

    bool hasItem() const;
    /// Opens a dialog that sells one unit.
    void BuyItem();

private:
    void Show(const Ref<DatabaseEntry>& record, std::optional<Color> textColor, Modes shown);

    Ref<Image> twin;  // a second picture of the item
    Ref<ModeSwitcher> modes;
    Ref<Button> BuyButton;
};

/// A bubble in the collections window that lists the items of a bonus or shows a help text. The next release of the
/// pointer hides it.
class UICollectionHint final : public Component {
public:
    static void Describe(TypeBuilder<UICollectionHint>& type);

    BDList<Shared<Item>> RewardItems;
    /// 0 for the items, 1 for the text.
    BDNumber HintMode;

    /// These do nothing if their argument is none.
    void ShowItems(const Ref<UIItemCollectionsAdditionalRewardView>& view);
    void ShowInfo(const Ref<SceneObject>& anchor);
    void Show();
    void Hide();

    void OnUpdate() override;
    void OnDisable() override { Hide(); }

private:
    Routine<> OpenNextFrame();

    Ref<SceneObject> hint;  // the bubble, which must not be this object

    Ref<SceneObject> hintTransform;
    bool isOpened = false;
};

}  // namespace Tolvar::SDK
