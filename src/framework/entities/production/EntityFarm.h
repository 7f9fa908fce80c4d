#pragma once

#include "entities/production/EntityProducer.h"

namespace Tolvar::SDK {

class EffectData;

/// A field: it grows more of what was sown. Nobody ever runs out of seeds: the last kind that is spent costs nothing.
class EntityFarm : public EntityProducer {
public:
    static void Describe(TypeBuilder<EntityFarm>& type);

    static bool IsSeed(const Ref<ItemData>& item);
    /// It takes the seed that it gives.
    static bool IsSeedCraft(const ItemCraftData& recipe);
    /// The player has none of the seed, nor does any field. Where a player is asked for, none means the current one.
    static bool IsAllSpent(const Ref<ItemData>& item, const Ref<SDK::Player>& player = {});
    /// The player would have none left without this.
    static bool IsLastSeed(const Item& item, const Ref<SDK::Player>& player = {});

    bool CanStart(const Ref<ItemCraftData>& recipe) const override;

protected:
    bool RemoveComponents(const ItemCraftData& recipe) override;

private:
    bool IsFree(const ItemCraftData& recipe) const;

    Ref<EffectData> effectData;  // while the player has it, sowing costs nothing
};

}  // namespace Tolvar::SDK
