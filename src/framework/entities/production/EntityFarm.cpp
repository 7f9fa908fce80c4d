/*
 * Decides when sowing costs nothing. `CanStart` and `RemoveComponents` both ask `IsFree`, so a
 * recipe that is offered as free is also not charged. The seed checks look at the inventory and at
 * all of the player's fields, growing or ripe.
 */
#include "entities/production/EntityFarm.h"

#include <algorithm>

#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/ItemsHelpers.h"
#include "player/effects/EffectData.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

const Ref<Player>& The(const Ref<Player>& player) { return player ? player : Player::Current(); }

// A ripe crop that still waits in the drops counts too, since collecting it returns the seed.
bool IsOnFields(int seedId, const Ref<Player>& player) {
    const auto isSeed = [seedId](const auto& production) { return production->id == seedId; };
    return static_cast<bool>(PlayerEntities::Get(player)->FindFirst<EntityFarm>([&](const EntityFarm& farm) {
        const auto jobs = farm.GetData<ComponentJobQueueData>();
        return std::ranges::any_of(jobs->GetJobs(), isSeed) || std::ranges::any_of(jobs->GetDrop(), isSeed);
    }));
}

}  // namespace

void EntityFarm::Describe(TypeBuilder<EntityFarm>& type) {
    // Data files know `effectData` by the key "freeSeeds".
    type.Name("EntityFarm").Base<EntityProducer>().Field("freeSeeds", &EntityFarm::effectData);
}

bool EntityFarm::IsSeed(const Ref<ItemData>& item) { return item && item->GotTag("Seeds"); }

bool EntityFarm::IsSeedCraft(const ItemCraftData& recipe) {
    return IsSeed(recipe.Item.data) &&
           std::ranges::find(recipe.Components, recipe.Item.data, &ItemLight::data) != recipe.Components.end();
}

bool EntityFarm::IsAllSpent(const Ref<ItemData>& item, const Ref<SDK::Player>& player) {
    return IsSeed(item) && ItemsHelpers::Items(The(player))->ItemCount(item->ID()) <= 0 &&
           !IsOnFields(item->ID(), The(player));
}

bool EntityFarm::IsLastSeed(const Item& item, const Ref<SDK::Player>& player) {
    if (!IsSeed(item.Data())) return false;
    const double count = ItemsHelpers::Items(The(player))->ItemCount(item.ID());
    // With 3 seeds held, spending 3 gives true, and spending 2 gives false. A seed the player
    // doesn't hold is not a last seed, and neither is one that also stands on a field.
    return count > 0 && count <= item.Count() && !IsOnFields(item.ID(), The(player));
}

bool EntityFarm::IsFree(const ItemCraftData& recipe) const {
    // The effect frees any recipe; without it, only a seed craft whose seed is spent is free. Once
    // that seed is sown it stands on a field, so the next field is no longer free.
    return (effectData && effectData->IsActive()) || (IsSeedCraft(recipe) && IsAllSpent(recipe.Item.data));
}

bool EntityFarm::CanStart(const Ref<ItemCraftData>& recipe) const {
    return EntityProducer::CanStart(recipe) || (recipe && IsFree(*recipe));
}

bool EntityFarm::RemoveComponents(const ItemCraftData& recipe) {
    // The free check must come first: when it holds, nothing is removed, and the true result lets
    // `StartJob` go on as if the price had been paid.
    return IsFree(recipe) || EntityProducer::RemoveComponents(recipe);
}

}  // namespace Tolvar::SDK
