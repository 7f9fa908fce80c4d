#pragma once

#include <string>
#include <vector>

#include "engine/events/Event.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// A lootbox that is sold with the collections, for a price or for a video.
class ICollectionLootbox : public Counted {
public:
    using List = std::vector<Shared<ICollectionLootbox>>;

    /// The owner of the collections answers this by appending its lootboxes.
    static StaticEvent<List&> OnListRequested;
    /// Returns the lootboxes on offer, or an empty list if the player has no collections.
    static List All();

    virtual Shared<Item> Price() const = 0;
    /// Returns the price of another box of the same kind right after this one. It may have no item record.
    virtual Shared<Item> PriceReRoll() const = 0;
    virtual Ref<Sprite> Icon() const = 0;
    virtual int LootboxId() const = 0;
    /// Returns whether the box is paid for with a video.
    virtual bool IsAds() const = 0;
    virtual std::string AdsTag() const = 0;
    virtual bool CanBeBought() const = 0;
    /// Returns whether the player may watch a video to replace the box's contents.
    virtual bool IsAdsReRoll() const = 0;
    virtual std::string AdsReRollTag() const = 0;
    virtual std::string Description() const = 0;
    virtual bool UseAdditionalDescription() const = 0;
    /// Returns the ids of the lootboxes that are offered after this one has been opened.
    virtual std::vector<int> RerollsID() const = 0;
};

}  // namespace Tolvar::SDK
