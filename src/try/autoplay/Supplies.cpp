/*
 * Keeps two accounts per item: `reserved` for what is promised and `coming` for what is being made
 * or planned. Reserve compares them with the stock and calls Add for the gap, and Add reserves the
 * ingredients in turn, so one request runs down through the recipes. The constructor fills
 * `coming` first, or goods already in production would be planned again. Nothing takes a
 * reservation back, so repeating a request adds to it.
 */
#include "try/autoplay/Supplies.h"

#include <algorithm>
#include <cmath>

#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityFarm.h"
#include "entities/registry/PlayerEntities.h"
#include "items/inventory/PlayerItems.h"
#include "land/areas/Area.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "try/autoplay/Autoplayer.h"

namespace Try {

using namespace SDK;

namespace {

// A player keeps a few of each crop for sowing.
constexpr double SeedsKept = 2;

Ref<ItemCraftData> OpenRecipe(const Ref<ItemData>& item) {
    const Ref<ItemCraftData> recipe = ExComponentJobQueue::GetRecipe(ComponentJobQueue::GetProducer(item->ID()), item);
    return recipe && !item->Settings().IsCurrency && recipe->Level <= SDK::Player::Current()->Level() ? recipe
                                                                                                      : nullptr;
}

// A crop uses up one of its own as the seed.
double Gain(const ItemCraftData& recipe) { return recipe.Item.count - (EntityFarm::IsSeedCraft(recipe) ? 1 : 0); }

}  // namespace

Supplies::Supplies() {
    for (const Shared<EntityBase>& entity : PlayerEntities::Current()->GetEntities()) {
        const auto queue = entity->GetData<ComponentJobQueueData>();
        if (!queue || !Autoplayer::IsInReach(*entity)) continue;
        for (const auto& job : queue->GetJobs()) coming[job->id] += job->Count;
        for (const auto& drop : queue->GetDrop()) coming[drop->id] += drop->Count;
    }
}

bool Supplies::Reserve(const Ref<ItemData>& item, double count) {
    const bool isSeed = EntityFarm::IsSeed(item);
    const double held = PlayerItems::Current()->ItemCount(item->ID());
    // A crop's entry starts with the seeds kept. For 5 of a crop with 3 held and none coming, the
    // total is 7 and 4 are missing, which makes 4 batches at a gain of 1. The result is false, as
    // goods to come don't count as held.
    const double total = reserved.try_emplace(item->ID(), isSeed ? SeedsKept : 0).first->second += count;
    const double missing = total - held - coming[item->ID()];
    if (const Ref<ItemCraftData> recipe = missing > 0 ? OpenRecipe(item) : nullptr) {
        Add(item, std::ceil(missing / Gain(*recipe)));
    }
    return held >= total;
}

void Supplies::Add(const Ref<ItemData>& item, double batches) {
    const Ref<ItemCraftData> recipe = OpenRecipe(item);
    if (!recipe || !PlayerSceneManager::IsMainScene()) return;  // Everything is made in the town.
    // Raised before the ingredients are reserved, so that further requests for the item count
    // these batches.
    coming[item->ID()] += batches * Gain(*recipe);
    shortages.push_back({item, batches});
    for (const ItemLight& ingredient : recipe->Components) {
        // The item's own seed is already taken off in Gain.
        if (ingredient.data != item) Reserve(ingredient.data, ingredient.count * batches);
    }
}

bool Supplies::Reserve(const ItemList& items) {
    bool isHeld = true;
    // Unlike &&, this doesn't stop at a missing item, so the rest are reserved too.
    for (const Shared<Item>& item : items) isHeld &= Reserve(item->Data(), item->Count());
    return isHeld;
}

// The result can be negative: 1 held of an unreserved crop gives -1.
double Supplies::Spare(int itemId) const {
    const auto found = reserved.find(itemId);
    const double kept = found != reserved.end() ? found->second : EntityFarm::IsSeed(Item::Get(itemId)) ? SeedsKept : 0;
    return PlayerItems::Current()->ItemCount(itemId) - kept;
}

ItemList Supplies::Reserved() const {
    ItemList items;
    for (const auto& [id, count] : reserved) items.push_back(MakeShared<Item>(Item::Get(id), count));
    return items;
}

bool Supplies::AreHeld() const {
    return std::ranges::all_of(
        reserved, [](const auto& entry) { return PlayerItems::Current()->ItemCount(entry.first) >= entry.second; });
}

bool Supplies::CanProvide(const Item& item) {
    if (item.Data()->Settings().IsCurrency || PlayerItems::Current()->CanRemoveItem(item)) return true;
    const Ref<ItemCraftData> recipe = OpenRecipe(item.Data());
    // Each ingredient is judged alone against the whole stock, so two that need the same goods can
    // both pass. Without the first test, a crop that is its own seed would ask for itself without
    // end.
    return recipe && std::ranges::all_of(recipe->Components, [&](const ItemLight& ingredient) {
               return ingredient.data == item.Data() || CanProvide(*ingredient.AsItem());
           });
}

}  // namespace Try
