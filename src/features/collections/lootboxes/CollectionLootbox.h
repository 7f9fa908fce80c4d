#pragma once

#include <string>
#include <vector>

#include "itemgui/lootboxes/ICollectionLootbox.h"
#include "items/stacks/ItemLight.h"

namespace Engine {
class Template;
}  // namespace Engine

namespace Tolvar::SDK {

/// A lootbox in the shop of the collections, with its price or its video.
class CollectionLootbox : public ICollectionLootbox {
public:
    static void Describe(TypeBuilder<CollectionLootbox>& type);

    Shared<Item> Price() const override { return price.AsItem(); }
    Shared<Item> PriceReRoll() const override { return rerollPrice.AsItem(); }
    Ref<Sprite> Icon() const override { return icon; }
    int LootboxId() const override { return lootboxId; }
    bool IsAds() const override { return isFree && canBeBought && !adsTag.empty(); }
    std::string AdsTag() const override { return adsTag; }
    bool CanBeBought() const override { return canBeBought; }
    bool IsAdsReRoll() const override { return canBeRerolled && !adsReRollTag.empty(); }
    std::string AdsReRollTag() const override { return adsReRollTag; }
    std::string Description() const override { return description; }
    bool UseAdditionalDescription() const override { return useAdditonalDescription; }
    std::vector<int> RerollsID() const override { return buyAdditional; }

private:
    int lootboxId = 0;
    std::string description;
    bool useAdditonalDescription = false;
    bool canBeBought = false, isFree = false, canBeRerolled = false;
    ItemLight price, rerollPrice;
    std::string adsTag, adsReRollTag;
    std::vector<int> buyAdditional;
    Ref<Sprite> icon;
};

/// A collection lootbox with an animated picture, which a BindCollectionLootbox shows.
class CollectionLootboxWithSkeleton final : public CollectionLootbox {
public:
    static void Describe(TypeBuilder<CollectionLootboxWithSkeleton>& type);

    /// Returns the picture's template, whose root has a UILootboxView.
    const Ref<Template>& SkeletonView() const { return skeletonGraphic; }

private:
    Ref<Template> skeletonGraphic;
};

}  // namespace Tolvar::SDK
