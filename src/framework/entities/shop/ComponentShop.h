#pragma once

#include "entities/components/ComponentController.h"
#include "entities/shop/CanBuyInfo.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentShopData;
class Player;

/// The component kind that defines when an entity can be bought and at what price.
class ComponentShop final : public ComponentControllerOf<ComponentSettings, ComponentShopData> {
public:
    static void Describe(TypeBuilder<ComponentShop>& type);

    std::string_view NameShort() const override { return "SHOP"; }
    std::string_view NameFull() const override { return "Shop"; }
};

/// One shop offer ("pack"): the terms on which an entity is sold from a given player level.
struct EntityBuildData {
    static void Describe(TypeBuilder<EntityBuildData>& type);

    int level = 1;
    int maxSelfCount = -1;  // The most the player may own; negative means unlimited.
    ItemLight Item;         // The price.
    std::vector<ItemLight> FinalizePrice;
    int time = 0;  // The construction time in seconds.
    std::vector<ItemLight> Rewards;
    int PopulationRequired = 0;
    Ref<EntityData> Parent;  // The player must own `minParentCount` of these.
    int minParentCount = 0;
};

/// The offers for one kind of entity, in ascending order of level. A null `player` argument means the current player.
class ComponentShopData final : public ComponentDataOf<ComponentShop>, public ILeveled {
public:
    static void Describe(TypeBuilder<ComponentShopData>& type);

    struct PurchaseCheck {
        const EntityData& record;
        bool& canBuy;
        /// The reason shown to the player if `canBuy` is cleared.
        std::string& message;
    };
    /// A listener can forbid the purchase by setting the flag to false and giving a reason in the string.
    static StaticEvent<const PurchaseCheck&> OnCanBuy;

    const std::string& SoundOnPurchase() const { return soundOnPurchase; }
    const std::vector<EntityBuildData>& ShopPacks() const { return shopPacks; }

    /// Checks whether the player may own one more, ignoring the price. An entity in storage can always be placed again.
    CanBuyInfo CanBuy(const Ref<Player>& player = {}) const;

    // Offers. The getters return null if no offer applies. ------------------------------------------------------------

    /// Returns the offer that applies to the next purchase.
    const EntityBuildData* GetPack(const Ref<Player>& player = {}) const;
    const EntityBuildData* GetPack(int level, int count, int population) const;
    /// Returns the highest offer that the player has unlocked, which determines the maximum count. The second overload
    /// adds any unmet conditions to `reasons`.
    const EntityBuildData* GetPackLast(const Ref<Player>& player = {}) const;
    const EntityBuildData* GetPackLast(CanBuyResult& reasons, int level, int population, int count) const;
    /// Returns the first offer that the player has not unlocked. The second overload adds the unmet conditions to
    /// `reasons`.
    const EntityBuildData* GetPackClosest(const Ref<Player>& player = {}) const;
    const EntityBuildData* GetPackClosest(CanBuyResult& reasons, int level, int population) const;

    Shared<Item> GetPrice(const Ref<Player>& player = {}) const;
    /// Returns the price of the most recently bought one.
    Shared<Item> SellPrice(const Ref<Player>& player = {}) const;
    int GetBuildTime(const Ref<Player>& player = {}) const;
    ItemList GetBuildReward(const Ref<Player>& player = {}) const;
    Ref<EntityData> GetParent(const Ref<Player>& player = {}) const;
    int GetParentsRequired(const Ref<Player>& player = {}) const;
    int GetMaximum(const Ref<Player>& player = {}) const;
    /// Returns the lowest level at which the entity is sold, or -1 if it is not sold.
    int GetMinLevel() const;
    int Level() const override { return GetMinLevel(); }

private:
    std::string soundOnPurchase;
    std::vector<EntityBuildData> shopPacks;
};

}  // namespace Tolvar::SDK
