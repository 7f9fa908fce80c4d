#pragma once

#include "entities/components/ComponentController.h"
#include "entities/shop/CanBuyInfo.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentShopData;
class Player;

/// What can be bought, when and for how much.
class ComponentShop final : public ComponentControllerOf<ComponentSettings, ComponentShopData> {
public:
    static void Describe(TypeBuilder<ComponentShop>& type);

    std::string_view NameShort() const override { return "SHOP"; }
    std::string_view NameFull() const override { return "Shop"; }
};

/// The terms on which a building is sold from some level on.
struct EntityBuildData {
    static void Describe(TypeBuilder<EntityBuildData>& type);

    int level = 1;
    int maxSelfCount = -1;  // as many as the player may have; any number below 0
    ItemLight Item;         // the price
    std::vector<ItemLight> FinalizePrice;
    int time = 0;  // seconds of building
    std::vector<ItemLight> Rewards;
    int PopulationRequired = 0;
    Ref<EntityData> Parent;  // of which the player must have some
    int minParentCount = 0;
};

/// The offers for one kind of entity, by rising levels. Where a player is asked for, none means the current one.
class ComponentShopData final : public ComponentDataOf<ComponentShop>, public ILeveled {
public:
    static void Describe(TypeBuilder<ComponentShopData>& type);

    /// May clear the flag and say why.
    static StaticEvent<const EntityData&, bool&, std::string&> OnCanBuy;

    const std::string& SoundOnPurchase() const { return soundOnPurchase; }
    const std::vector<EntityBuildData>& ShopPacks() const { return shopPacks; }

    /// Whether the player may have one more of it, whatever it costs. What was put away may always come back.
    CanBuyInfo CanBuy(const Ref<Player>& player = {}) const;

    // Offers; null when there is none --------------------------------------------------------------------------------

    /// For the next one of it.
    const EntityBuildData* GetPack(const Ref<Player>& player = {}) const;
    const EntityBuildData* GetPack(int level, int count, int population) const;
    /// The best that the player has reached: it tells the largest number. Adds what is in the way.
    const EntityBuildData* GetPackLast(const Ref<Player>& player = {}) const;
    const EntityBuildData* GetPackLast(CanBuyResult& reasons, int level, int population, int count) const;
    /// The first that the player has not reached. Adds what is in the way.
    const EntityBuildData* GetPackClosest(const Ref<Player>& player = {}) const;
    const EntityBuildData* GetPackClosest(CanBuyResult& reasons, int level, int population) const;

    Shared<Item> GetPrice(const Ref<Player>& player = {}) const;
    /// What the last one cost.
    Shared<Item> SellPrice(const Ref<Player>& player = {}) const;
    int GetBuildTime(const Ref<Player>& player = {}) const;
    ItemList GetBuildReward(const Ref<Player>& player = {}) const;
    Ref<EntityData> GetParent(const Ref<Player>& player = {}) const;
    int GetParentsRequired(const Ref<Player>& player = {}) const;
    int GetMaximum(const Ref<Player>& player = {}) const;
    /// -1 when it isn't sold.
    int GetMinLevel() const;
    int Level() const override { return GetMinLevel(); }

private:
    std::string soundOnPurchase;
    std::vector<EntityBuildData> shopPacks;
};

}  // namespace Tolvar::SDK
