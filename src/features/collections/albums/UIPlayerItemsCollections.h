#pragma once

#include <vector>

#include "collections/albums/EntityCollections.h"
#include "entities/windows/EntityWindowBase.h"
#include "gui/binding/BDList.h"
#include "gui/binding/BDValues.h"

namespace Engine {
class ScrollView;
}  // namespace Engine

namespace Tolvar::SDK {

class UIBoxReward;

/// The window that lists the collections of one category at a time, with the bonus track of that category.
class UIPlayerItemsCollections final : public EntityWindowBase {
public:
    static void Describe(TypeBuilder<UIPlayerItemsCollections>& type);

    enum class WindowState { Default, Reward };
    enum class CollectionCategoryMode { NotAvailable, Available };

    /// The collections of the page, with those that lack the fewest items first.
    BDList<Shared<ItemCollections>> Collections;
    /// The bonuses of the page, with the largest threshold first.
    BDList<Shared<CollectionsRewardData>> Gifts;
    /// The value and the maximum of the bonus bar, on which each bonus has an equal share; GiftsSlider holds both.
    BDNumber GiftsCountStaged, GiftsMax;
    BDArray GiftsSlider;
    /// Always empty; a UIBuyCollectionLootboxProvider lists the lootboxes.
    BDList<Shared<ICollectionLootbox>> Lootboxes;
    /// Reward while a bonus is presented in the box panel.
    BDEnum<WindowState> State;
    /// Available if there is more than one page.
    BDEnum<CollectionCategoryMode> CategoryShowMode;
    BDAction GoNextCategory, GoPrevCategory;
    BDString CurrentFolderName;

    void RefreshViews();
    std::vector<Shared<ItemCollections>> CurrentPageCollections() const;
    /// Returns the categories in ascending order.
    std::vector<int> UniqueCategories() const;
    void NextCategory();
    void PrevCategory();

    /// Pays a bonus that is due: after a presentation if the window has a box panel, and otherwise at once.
    void CollectBonusReward(CollectionsRewardData& bonus);

private:
    void OnOpen() override;
    void ShowBonusTrack();

    Ref<UIBoxReward> boxReward;  // optional
    Ref<ScrollView> scroll;      // optional

    Ref<EntityCollections> entity;
    int currentCategoryId = 0;
    std::vector<CollectionDatabase::Group<Shared<ItemCollections>>> collectionsCached;
};

/// The window that shows the rewards of a completed collection. They have been paid already.
class UICollectionsReward final : public WindowBase {
public:
    static void Describe(TypeBuilder<UICollectionsReward>& type);

    enum class CanBeDoubled { No, Yes };

    BDList<Shared<Item>> RewardsList;
    BDEnum<CanBeDoubled> RewardCanBeDoubled;

    void OnTakeReward(ItemCollections& collection);

    void OnCreate() override;
};

/// A short notice that a collection can be completed.
class UIPlayerCollectionsNotification final : public WindowBase {
public:
    static void Describe(TypeBuilder<UIPlayerCollectionsNotification>& type);

    BDSprite CollectionImage;
    BDEnum<CollectionIconStatus> CollectionIconMode;
    /// A language key.
    BDString CollectionDescription;
    BDNumber CollectionsToComplete;
    BDEnum<CollectionIconStatus> CollectionsToCompleteMode;

    /// Announces each collection that can be completed.
    void CheckForComplete();
    /// Queues the notice for this collection.
    void OnCanComplete(ItemCollections& collection);
    /// Returns the number of collections that can be completed.
    static int CheckForCompleteCount();

    void OnCreate() override;

private:
    void OnOpen() override;
    Routine<> CloseByTimeout();

    bool checkAfterLoad = true;
    bool checkCountForComplete = false, showIfCountMoreThatOne = true;
    bool useUniqueDescription = false;
    std::string collectionDescription;
    float showWindowTime = 4;  // seconds
    bool waitOtherWindows = false;
    int openDelay = 0;  // seconds

    RoutineRef<> closing;
};

}  // namespace Tolvar::SDK
