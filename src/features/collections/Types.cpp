/*
 * Makes the types of the collections feature known to the type system in one call, together with
 * those of the progression feature, which are registered first.
 */
#include "collections/Types.h"

#include "collections/albums/CollectionComponents.h"
#include "collections/albums/CollectionHooks.h"
#include "collections/albums/CollectionWidgets.h"
#include "collections/albums/UIPlayerItemsCollections.h"
#include "collections/lootboxes/CollectionLootbox.h"
#include "collections/lootboxes/LootboxShop.h"
#include "progression/Types.h"

namespace Tolvar::SDK {

// The list is in alphabetical order, and a new type of this feature gets its own line in it.
// CCItemCounter has none, and its Describe gives it no name: it is the base of the two CCGive
// types, which name it in their own Describe.
void RegisterCollectionsTypes() {
    RegisterProgressionTypes();

    Type::Register<BindCollectionLootbox>();
    Type::Register<CCGiveItemsForCollecting>();
    Type::Register<CCGiveItemsForSpending>();
    Type::Register<CCPayItemForLootbox>();
    Type::Register<CollectionData>();
    Type::Register<CollectionDatabase>();
    Type::Register<CollectionItemPrefab>();
    Type::Register<CollectionLootbox>();
    Type::Register<CollectionLootboxWithSkeleton>();
    Type::Register<CollectionOnGetItems>();
    Type::Register<CollectionsRewardData>();
    Type::Register<EntityCollections>();
    Type::Register<GUINumber>();
    Type::Register<ItemCollectionDataView>();
    Type::Register<PlayerCollectionsNotify>();
    Type::Register<TutorialConditionGiveLootbox>();
    Type::Register<TutorialConditionWaitCollectionForComplete>();
    Type::Register<UIBuyCollectionLootboxProvider>();
    Type::Register<UICollectionHint>();
    Type::Register<UICollectionLootboxItem>();
    Type::Register<UICollectionsReward>();
    Type::Register<UIItemCollectionsAdditionalRewardView>();
    Type::Register<UIItemCollectionsView>();
    Type::Register<UIPlayerCollectionsNotification>();
    Type::Register<UIPlayerItemsCollections>();
}

}  // namespace Tolvar::SDK
