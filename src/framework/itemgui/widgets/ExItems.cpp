/*
 * Finds sources of an item in widening steps and leads the player to one. A search first collects
 * marked entities and producers that are on the map and accept taps. Only if it finds none does it
 * turn to labelled entities, entities with tasks and the listeners of OnFindProducers.
 * ShowProducerDefault tries the map with the wanted types, then the shop, then the map with all
 * types, and ends with a message.
 */
#include "itemgui/widgets/ExItems.h"

#include <algorithm>

#include "core/enums/ExEnum.h"
#include "core/localisation/Language.h"
#include "core/runtime/Delay.h"
#include "entities/components/CustomComponentsController.h"
#include "entities/map/ComponentMapObject.h"
#include "entities/map/ExShow.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/shop/ComponentShop.h"
#include "gui/toasts/SoaringText.h"
#include "gui/windows/GUIController.h"
#include "gui/windows/GUIManager.h"
#include "itemgui/widgets/ItemSources.h"
#include "items/tasks/ITaskUser.h"

namespace Tolvar::SDK {

namespace {

using ProducerType = ExItems::ProducerType;
using ProducerSearch = ExItems::ProducerSearch;

void AddProducer(ProducerSearch& search, const EntityBase& entity, ProducerType type) {
    // Entities without a view are left out, because the result is used to point at an object in
    // the scene.
    if (const Ref<SceneObject> view = entity.ViewGameObject()) {
        search.found.push_back({view, type, entity.EntityData().Icon()});
    }
}

/// Adds the entities of `record` that accept taps.
void AddClickable(ProducerSearch& search, const EntityData& record, ProducerType type) {
    for (const Ref<EntityBase>& entity : PlayerEntities::Current()->GetEntities(record)) {
        const Ref<ComponentMapObjectData> place = entity->GetData<ComponentMapObjectData>();
        if (place && place->IsClickable()) AddProducer(search, *entity, type);
    }
}

void AddLabelled(ProducerSearch& search, const Ref<ItemData>& item) {
    for (const Shared<EntityBase>& entity : PlayerEntities::Current()->GetEntities()) {
        const auto label = CustomComponentsController::GetCustomComponent<CCProducerLabel>(*entity);
        // A label does not say which kind of source it stands for, so the entity is added as
        // Everything, whatever types were asked for.
        if (label && std::ranges::count(label->Products(), item) > 0) {
            AddProducer(search, *entity, ProducerType::Everything);
        }
    }
}

/// Adds the entities that have an open task which pays with the item.
void AddTaskUsers(ProducerSearch& search, const Ref<ItemData>& item) {
    // Empty task slots and completed tasks do not count. The comparison is by item data, so the
    // size of the reward does not matter.
    const auto paysIt = [&](const Shared<QuestInfo>& task) {
        return task && !task->IsComplete() && std::ranges::count(task->RewardItems(), item, &Item::Data) > 0;
    };
    for (const Shared<EntityBase>& entity : PlayerEntities::Current()->GetEntities()) {
        const auto* user = dynamic_cast<const ITaskUser*>(entity.Get());
        if (user != nullptr && std::ranges::any_of(user->GetTasks(), paysIt)) {
            AddProducer(search, *entity, ProducerType::EntitiesWithTasks);
        }
    }
}

ProducerSearch SearchProducers(const Ref<ItemData>& item, ProducerType types) {
    ProducerSearch search{item->ID(), types};
    for (const EntityMark& mark : ShowMeSettings::GetMarks(item->ID())) {
        // Types are compared as bits: a search for Entity and Clicker (1 + 2 = 3) skips a mark of
        // type Clearable (64), since they share no bit.
        if (ExEnum::HasAnyFlags(mark.Mark, types) && mark.Target()) AddClickable(search, *mark.Target(), mark.Mark);
    }
    if (ExEnum::HasAnyFlags(types, ProducerType::Entity)) {
        for (const Ref<EntityData>& record : ExItems::GetProducerTypes(item)) {
            AddClickable(search, *record, ProducerType::Entity);
        }
    }
    // Stops here if the map already offers a source, so listeners are not asked and cannot add
    // theirs.
    if (!search.found.empty()) return search;

    AddLabelled(search, item);
    if (ExEnum::HasAnyFlags(types, ProducerType::EntitiesWithTasks)) AddTaskUsers(search, item);
    // A search for Entity alone raises no event, but Entity combined with another type does.
    // Listeners change this very object, so both their sources and their message reach the caller.
    if (types != ProducerType::Entity) ExItems::OnFindProducers.Raise(search);
    return search;
}

/// Returns false if there is nothing to show.
bool ShowNearest(const std::vector<ExItems::Producer>& producers) {
    std::vector<Ref<SceneObject>> objects;
    for (const ExItems::Producer& producer : producers) objects.push_back(producer.Object);
    ExShow::ShowObject({}, objects);
    return !objects.empty();
}

/// Returns the record to show in the shop, or null.
Ref<EntityData> ProducerToBuy(const Ref<ItemData>& item, ProducerType types) {
    // A marked record of the wanted types goes ahead of the producers. Among the producers, the
    // first one that has a shop pack is taken.
    const std::vector<Ref<EntityData>> marked = ShowMeSettings::GetMarks(item->ID(), types);
    if (!marked.empty()) return marked.front();
    for (const Ref<EntityData>& record : ExItems::GetProducerTypes(item)) {
        const Ref<ComponentShopData> shop = record->GetData<ComponentShopData>();
        if (shop && !shop->ShopPacks().empty()) return record;
    }
    return nullptr;
}

}  // namespace

constinit StaticEvent<ExItems::ProducerSearch&> ExItems::OnFindProducers;

std::vector<Ref<EntityData>> ExItems::GetProducerTypes(const Ref<ItemData>& item) {
    return item ? ComponentJobQueue::GetProducers(item->ID()) : std::vector<Ref<EntityData>>();
}

std::vector<ExItems::Producer> ExItems::GetProducers(const Ref<ItemData>& item, ProducerType types) {
    return item ? SearchProducers(item, types).found : std::vector<Producer>();
}

void ExItems::ShowProducerDefault(const Ref<ItemData>& item, ProducerType types) {
    if (!item || ShowNearest(GetProducers(item, types))) return;
    if (const Ref<EntityData> record = ProducerToBuy(item, types)) return GUIController::ShowShop(record);
    // Searches again with all types, since the first search may have been narrower. It calls
    // SearchProducers directly because GetProducers drops the message that a listener may have
    // set.
    const ProducerSearch all = SearchProducers(item, ProducerType::Everything);
    if (ShowNearest(all.found)) return;
    SoaringText::Show(all.notFoundMessage.empty() ? Language::Get("notFound") : all.notFoundMessage, 2.5f);
}

void ExItems::ShowProducerDefault(const Ref<DatabaseEntry>& entry) {
    const Ref<ItemData> item = dynamic_cast<ItemData*>(entry.Get());
    const Ref<EntityData> record = dynamic_cast<EntityData*>(entry.Get());
    // An entry that is null or of another kind returns here, before any window is closed.
    if (!item && !record) return;
    GUIManager::CloseAllWindows();
    // The lambda holds its own references, since the entry parameter may be gone by the time it
    // runs.
    Delay::Call([item, record] {
        if (record) return ExShow::ShowObject({}, *record);
        ShowProducerDefault(item, ProducerType::Everything);
    });
}

}  // namespace Tolvar::SDK
