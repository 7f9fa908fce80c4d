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

/// One kind of entity in the shop, as it is offered to the player now.
class ShopItemInfo final : public Counted {
public:
    explicit ShopItemInfo(const Ref<EntityData>& data);

    Ref<EntityData> Data;
    Ref<ComponentShopData> ShopData;
    // None where there is no such offer.
    const EntityBuildData *Pack, *FinalPack, *ClosestPack;
    CanBuyInfo Buyable;
    int CountInStorage;  // of those that the player has put away
    std::string Name;
    bool IsNew;
    Shared<Item> Price;     // none without an offer
    std::string CountText;  // "2/5"; empty where any number may be built

    /// In the list, from low to high.
    float Priority() const;
    bool IsFree() const { return !Price || Price->Count() <= 0; }
};

/// Makes lists for the shop, without what can't ever be bought.
class ShopUtils {
public:
    using Kinds = std::vector<Ref<EntityData>>;
    using Offers = std::vector<Shared<ShopItemInfo>>;

    static Offers GetShopItemsListSortedByPriority(const Kinds& kinds);
    /// What can be bought comes first, then what lacks people, then what lacks a level.
    static Offers GetShopItemsListSortedByAvailable(const Kinds& kinds);
};

}  // namespace Tolvar::SDK
