#pragma once

#include <optional>
#include <string>
#include <vector>

#include "entities/shop/CanBuyInfo.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

class ComponentShopData;
class EntityData;
struct EntityBuildData;

/// A snapshot of how one kind of entity is currently offered to the player.
class ShopItemInfo final : public Counted {
public:
    explicit ShopItemInfo(const Ref<EntityData>& data);

    Ref<EntityData> Data;
    Ref<ComponentShopData> ShopData;
    // Each is null if there is no such offer.
    const EntityBuildData *Pack, *FinalPack, *ClosestPack;
    CanBuyInfo Buyable;
    int CountInStorage;  // How many the player has in storage.
    std::string Name;
    bool IsNew;
    Shared<Item> Price;     // Null if there is no offer.
    std::string CountText;  // For example "2/5"; empty if there is no limit.

    /// The sort key for the list, in ascending order.
    float Priority() const;
    bool IsFree() const { return !Price || Price->Count() <= 0; }
};

/// Builds sorted offer lists for the shop, omitting entities that can never be bought.
class ShopUtils {
public:
    using Kinds = std::vector<Ref<EntityData>>;
    using Offers = std::vector<Shared<ShopItemInfo>>;

    static Offers GetShopItemsListSortedByPriority(const Kinds& kinds);
    /// Sorts buyable offers first, then those that need more population, then those that need a higher level.
    static Offers GetShopItemsListSortedByAvailable(const Kinds& kinds);
};

}  // namespace Tolvar::SDK
