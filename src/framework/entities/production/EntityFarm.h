#pragma once

#include "entities/production/EntityProducer.h"

namespace Tolvar::SDK {

class EffectData;

/// A field that multiplies the seed sown on it. A seed that the player has run out of is free to sow, so that the
/// player can't get stuck.
class EntityFarm : public EntityProducer {
public:
    static void Describe(TypeBuilder<EntityFarm>& type);

    static bool IsSeed(const Ref<ItemData>& item);
    /// Whether the recipe consumes the same seed that it produces.
    static bool IsSeedCraft(const ItemCraftData& recipe);
    /// Whether neither the inventory nor any field holds the seed. A null `player` means the current player.
    static bool IsAllSpent(const Ref<ItemData>& item, const Ref<SDK::Player>& player = {});
    /// Whether spending `item` would leave the player without any of that seed.
    static bool IsLastSeed(const Item& item, const Ref<SDK::Player>& player = {});

    bool CanStart(const Ref<ItemCraftData>& recipe) const override;
    bool IsCollectedByTap() const override { return false; }

protected:
    bool RemoveComponents(const ItemCraftData& recipe) override;

private:
    bool IsFree(const ItemCraftData& recipe) const;

    Ref<EffectData> effectData;  // Sowing is free while the player has this effect.
};

}  // namespace Tolvar::SDK
