/*
 * Answers which entity records produce an item, which items a record produces, and whether the
 * current player has a working producer. The producer lookups share one map from item id to
 * records, which AllProducers fills from GetProduced on first use. IsProduceable combines that map
 * with the player's entities, and GetParentEntry passes the first producer on to item
 * descriptions. The ExComponentJobQueue overloads only find the recipe holder and tolerate null at
 * each step.
 */
#include "entities/production/ComponentJobQueue.h"

#include <algorithm>

#include "core/config/IconManager.h"
#include "engine/drawing/Sprite.h"
#include "entities/components/ComponentsManager.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/IUnlockable.h"

namespace Tolvar::SDK {

void ComponentJobQueueSettings::Describe(TypeBuilder<ComponentJobQueueSettings>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentJobQueueSettings")
        .Base<ComponentSettings>()
        .Field("slotPrice", &ComponentJobQueueSettings::SlotPrice)
        .Field("collector", &ComponentJobQueueSettings::customCollector);
}

Ref<Sprite> ComponentJobQueueSettings::CollectorImage() const {
    return customCollector ? customCollector : IconManager::Get(Icons::basket_start);
}

void ComponentJobQueue::Describe(TypeBuilder<ComponentJobQueue>& type) {
    type.Name("Tolvar.SDK.Entities.ComponentJobQueue").Base<ComponentController>();
}

// Lets item descriptions look up the item's producer.
void ComponentJobQueue::OnInit() {
    // Removing the handler first keeps it registered once, even if OnInit runs again.
    ExItemDescription::GetParentEntry.Remove<&ComponentJobQueue::GetParentEntry>();
    ExItemDescription::GetParentEntry.Add<&ComponentJobQueue::GetParentEntry>();
}

Ref<DatabaseEntry> ComponentJobQueue::GetParentEntry(int itemId) { return GetProducer(itemId); }

Ref<EntityData> ComponentJobQueue::GetProducer(int itemId) {
    const std::vector<Ref<EntityData>>& all = GetProducers(itemId);
    return all.empty() ? nullptr : all.front();
}

const std::vector<Ref<EntityData>>& ComponentJobQueue::GetProducers(int itemId) {
    // Gives the returned reference something lasting to point to when no record produces the item.
    static const std::vector<Ref<EntityData>> none;
    const Producers& all = ComponentsManager::GetComponent<ComponentJobQueue>().AllProducers();
    const auto found = all.find(itemId);
    return found != all.end() ? found->second : none;
}

const ComponentJobQueue::Producers& ComponentJobQueue::AllProducers() {
    // Without a database the map stays empty, and the next call tries again. Once filled, it is
    // returned as it is, so records or recipes that change afterwards don't show up in it.
    if (!producers.empty() || !EntityDatabase::Instance()) return producers;
    for (const Ref<EntityData>& record : EntityDatabase::Instance()->Entries()) {
        for (const Ref<ItemData>& item : GetProduced(record->ID())) producers[item->ID()].push_back(record);
    }
    return producers;
}

std::vector<Ref<ItemData>> ComponentJobQueue::GetProduced(int entityId) {
    std::vector<Ref<ItemData>> produced;
    const Ref<EntityDatabase> database = EntityDatabase::Instance();
    const Ref<EntityData> record = database ? database->Get(entityId) : nullptr;
    if (!record) return produced;
    for (const Shared<ItemCraftData>& recipe : record->GetData<ComponentJobQueueData>()->RecipeList) {
        const Ref<ItemData>& item = recipe->Item.data;
        // Recipes with a negative time are left out, and an item with several recipes is listed
        // once. Times of 60, 30 and -1 for items 7, 7 and 9 give only item 7. This also keeps
        // AllProducers from listing a record twice for one item.
        if (recipe->Time >= 0 && item && std::ranges::find(produced, item) == produced.end()) produced.push_back(item);
    }
    return produced;
}

std::vector<Ref<EntityData>> ComponentJobQueue::GetUsers(int itemId) {
    std::vector<Ref<EntityData>> users;
    if (!EntityDatabase::Instance()) return users;
    std::ranges::copy_if(EntityDatabase::Instance()->Entries(), std::back_inserter(users), [&](const auto& record) {
        return record->template GetData<ComponentJobQueueData>()->GotRecipe(itemId);
    });
    return users;
}

namespace {

// An entity that doesn't implement IUnlockable has nothing to unlock and only needs to be
// unbroken.
bool IsUsable(const EntityBase& entity) {
    const auto* unlockable = dynamic_cast<const IUnlockable*>(&entity);
    return (unlockable == nullptr || unlockable->IsRepaired()) &&
           !entity.GetData<ComponentRepairableData>()->IsBroken();
}

}  // namespace

// Unknown means that the item is null or has no producing record at all. Unavailable covers both a
// player who owns no producer and one whose producers are all broken or still locked.
ComponentJobQueue::ProduceableResult ComponentJobQueue::IsProduceable(const Ref<ItemData>& item) {
    if (!item || GetProducers(item->ID()).empty()) return ProduceableResult::Unknown;
    const Ref<PlayerEntities> entities = PlayerEntities::Current();
    const bool isAvailable = std::ranges::any_of(GetProducers(item->ID()), [&](const Ref<EntityData>& record) {
        return std::ranges::any_of(entities->GetEntities(*record),
                                   [](const auto& entity) { return IsUsable(*entity); });
    });
    return isAvailable ? ProduceableResult::Available : ProduceableResult::Unavailable;
}

Ref<ItemCraftData> ExComponentJobQueue::GetRecipe(const Ref<ComponentJobQueueData>& jobs, const Ref<ItemData>& item) {
    return jobs ? jobs->GetRecipe(item) : nullptr;
}

Ref<ItemCraftData> ExComponentJobQueue::GetRecipe(const Ref<EntityData>& record, const Ref<ItemData>& item) {
    return record ? GetRecipe(record->GetData<ComponentJobQueueData>(), item) : nullptr;
}

// Reads the entity's own recipes, which upgrades may have changed, so the result can differ from
// that of the overload for its record.
Ref<ItemCraftData> ExComponentJobQueue::GetRecipe(const Ref<EntityBase>& entity, const Ref<ItemData>& item) {
    return entity ? GetRecipe(entity->GetData<ComponentJobQueueData>(), item) : nullptr;
}

}  // namespace Tolvar::SDK
