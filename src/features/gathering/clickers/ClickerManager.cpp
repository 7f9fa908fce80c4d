/*
 * Decides where clickers appear and what a tap on them pays. On creation it gathers entity groups
 * and prefab groups in `allGroups`, completes their indexes and tables, and links records to
 * groups and groups to areas. Activation tests level and quest, then creates entities itself or
 * passes the group's index to its areas. Both kinds of tap meet in Accept, which pays the drop and
 * records the click; a tapped scene object is also replaced after a delay. The look-ups use the
 * same links to tell where an item can be found.
 */
#include "gathering/clickers/ClickerManager.h"

#include <algorithm>

#include "core/enums/ExEnum.h"
#include "core/extensions/ExBounds.h"
#include "core/runtime/AudioController.h"
#include "engine/log/Log.h"
#include "engine/pools/Pool.h"
#include "engine/time/Time.h"
#include "entities/registry/PlayerEntities.h"
#include "gathering/clickers/ClickerArea.h"
#include "gathering/clickers/ClickerSavedata.h"
#include "gathering/clickers/EntityClicker.h"
#include "gathering/clickers/ItemObject.h"
#include "gui/toasts/SoaringText.h"
#include "items/inventory/PlayerItems.h"
#include "items/records/ItemDatabase.h"
#include "player/profile/Player.h"
#include "progression/quests/QuestManager.h"
#include "world/map/IOpenLand.h"

namespace Tolvar::SDK {

// `constinit` guarantees that both statics are ready before any dynamic initialisation runs, so
// the order of source files doesn't matter to those who subscribe early.
constinit StaticEvent<bool(const ClickerManager::Click&)> ClickerManager::OnClicked;
constinit Ref<ClickerManager> ClickerManager::instance;

void ClickerManager::Describe(TypeBuilder<ClickerManager>& type) {
    type.Name("ClickerManager")
        .Base<Component>()
        .Field("groups", &ClickerManager::groups)
        .Field("temps", &ClickerManager::temps)
        .Field("areas", &ClickerManager::areas)
        .Field("DefaultObject", &ClickerManager::DefaultObject)
        .Field("maxId", &ClickerManager::maxId)
        .Field("maxGroup", &ClickerManager::maxGroup)
        .Field("producers", &ClickerManager::producers)
        .Field("_groupLinks_keys", &ClickerManager::groupLinksKeys)
        .Field("_groupLinks_values", &ClickerManager::groupLinksValues)
        .Field("_tempsLinksSaved", &ClickerManager::tempsLinksSaved)
        .Operation("FindProducers", &ClickerManager::FindProducers)
        .Operation("StoreLinks", &ClickerManager::StoreLinks);
}

void ClickerManager::Producer::Describe(TypeBuilder<Producer>& type) { type.Field("List", &Producer::List); }

void ClickerManager::TempLinkElem::Describe(TypeBuilder<TempLinkElem>& type) {
    type.Field("GroupId", &TempLinkElem::GroupId).Field("AreaId", &TempLinkElem::AreaId);
}

// Set-up --------------------------------------------------------------------------------------------------------------

void ClickerManager::OnCreate() {
    instance = this;
    // The order matters. Links are made by group and area index, so both must be complete first,
    // and InitAreas also restores the stored groups that LinkAreas searches.
    InitGroups();
    InitAreas();
    LinkGroups();
    LinkAreas();
    // Usages and spawned objects belong to the running game, so they are dropped before another
    // state is loaded.
    Player::OnBeforeLoad.Add<&ClickerManager::DoClear>(this);
    QuestManager::OnQuestBegin.Add<&ClickerManager::TryLaunch>(this);
    ExItems::OnFindProducers.Add<&ClickerManager::AddProducers>(this);
}

void ClickerManager::InitGroups() {
    for (const Shared<EntityGroup>& group : groups) allGroups.emplace_back(group.Get());
    for (const Shared<PrefabGroup>& group : temps) allGroups.emplace_back(group.Get());
    // The highest index is found before new ones are given out, so they can't collide. Indexes 3,
    // -1 and 7 become 3, 8 and 7.
    for (const Ref<ClickerGroup>& group : allGroups) maxGroup = std::max(maxGroup, group->index);
    for (const Ref<ClickerGroup>& group : allGroups) {
        group->Owner = this;
        if (group->index < 1) group->index = ++maxGroup;
        group->CollectCount.Refresh(group->UnlockLevel);
        group->RestoreSpeed.Refresh(group->UnlockLevel);
    }
}

void ClickerManager::InitAreas() {
    // The loops below use the areas without a null check.
    std::erase(areas, nullptr);
    for (const Ref<ClickerArea>& area : GetObject().FindAllBelow<ClickerArea>(Search::All)) {
        if (std::ranges::count(areas, area) == 0) areas.push_back(area);
    }
    // This needs a pass of its own: SetOwner may ask for a new id, which must lie above those of
    // areas further down the list.
    for (const Ref<ClickerArea>& area : areas) maxId = std::max(maxId, area->Index());
    for (const Ref<ClickerArea>& area : areas) area->SetOwner(*this);
}

void ClickerManager::LinkGroups() {
    // Key and value at the same position form one link. If the lengths differ no pair can be
    // relied on, and no links are made at all.
    if (groupLinksKeys.size() != groupLinksValues.size()) return Log::Error("groupLinks deserialization error!");
    for (size_t i = 0; i < groupLinksKeys.size(); ++i) {
        // A negative position turns into a huge unsigned number, so one comparison rejects both
        // ends.
        if (const auto position = static_cast<size_t>(groupLinksValues[i]); position < groups.size()) {
            groupLinks.emplace_back(groupLinksKeys[i], groups[position].Get());
        } else {
            Log::Warning("Group got lost somewhere during serialization!");
        }
    }
    // Links are derived from the groups only if none were stored. Stored links that got lost don't
    // bring this fallback into play.
    if (!groupLinksKeys.empty()) return;
    for (const Shared<EntityGroup>& group : groups) {
        for (const Ref<EntityData>& record : group->Clickers) groupLinks.emplace_back(record, group.Get());
    }
}

void ClickerManager::LinkAreas() {
    for (const TempLinkElem& link : tempsLinksSaved) {
        if (!FindGroup<PrefabGroup>(link.GroupId)) continue;
        // An id without an area adds a null entry, so code that reads `group2Areas` must expect
        // nulls.
        for (const int id : link.AreaId) group2Areas[link.GroupId].push_back((*this)[id]);
    }
    if (!tempsLinksSaved.empty()) return;
    for (const Shared<PrefabGroup>& group : temps) {
        for (const Ref<ClickerArea>& area : areas) {
            if (area->Serves(group->Index())) group2Areas[group->Index()].push_back(area);
        }
    }
}

void ClickerManager::StoreLinks() {
    groupLinksKeys.clear();
    groupLinksValues.clear();
    for (const auto& [record, group] : groupLinks) {
        // Links are stored as positions in `groups`, not as group indexes. A group that isn't
        // found gets the position just past the end, which LinkGroups reports and skips.
        const auto found = std::ranges::find(groups, group.Get(), &Shared<EntityGroup>::Get);
        groupLinksKeys.push_back(record);
        groupLinksValues.push_back(static_cast<int>(found - groups.begin()));
    }
    tempsLinksSaved.clear();
    for (const auto& [index, linked] : group2Areas) {
        tempsLinksSaved.push_back({index, {}});
        // A lost area is written as -1, which keeps its place in the list and reads back as null.
        for (const Ref<ClickerArea>& area : linked) tempsLinksSaved.back().AreaId.push_back(area ? area->Index() : -1);
    }
    for (const Ref<ClickerArea>& area : areas) {
        if (area) area->StoreGroups();
    }
}

void ClickerManager::OnStart() {
    constexpr int Preloaded = 2;
    Pool& pool = Pool::FindOrMake(ClickerObjectBase::PoolName);
    for (const Shared<PrefabGroup>& group : temps) {
        for (const ClickerObjectInfo& info : group->Clickers) {
            // Several entries may share a template, and the name check registers it once. Entries
            // without a template fall back on `DefaultObject`, which this loop doesn't preload.
            if (info.Object && !pool.Has(info.Object->Name())) pool.Register(info.Object->GetObject(), Preloaded);
        }
    }
}

void ClickerManager::DoClear() {
    // Clear removes objects without a tap, so the usages they stood for have to be reset here.
    for (const Ref<ClickerGroup>& group : allGroups) group->Usages = 0;
    for (const Ref<ClickerArea>& area : areas) {
        if (area) area->Clear();
    }
}

// Activation ----------------------------------------------------------------------------------------------------------

bool ClickerManager::CheckConditions(ClickerGroup& group) {
    // A group that fails on level is not put on the waiting list. It needs another activation once
    // the player has reached the level.
    if (Player::Current()->Level() < group.UnlockLevel) return false;
    if (!group.QuestRequired || QuestManager::Current()->IsPlayingOrComplete(group.QuestRequired)) return true;
    // The group waits here for TryLaunch, which runs whenever a quest begins. The check stops
    // repeated activations from listing it twice.
    if (std::ranges::count(subscribed, Ref(&group)) == 0) subscribed.emplace_back(&group);
    return false;
}

// Groups that still lack their quest put themselves back on the list.
void ClickerManager::TryLaunch() {
    // The list is swapped out before the loop because CheckConditions may append to it while the
    // groups are being activated.
    for (const Ref<ClickerGroup>& group : std::exchange(subscribed, {})) ActivateAuto(*group);
}

void ClickerManager::Activate() {
    for (const Ref<ClickerGroup>& group : allGroups) ActivateAuto(*group);
}

void ClickerManager::ActivateAuto(ClickerGroup& group) {
    // The casts choose the overload. Both classes are final and neither derives from the other, so
    // at most one of them matches.
    if (auto* ofEntities = dynamic_cast<EntityGroup*>(&group)) Activate(*ofEntities);
    if (auto* ofObjects = dynamic_cast<PrefabGroup*>(&group)) Activate(*ofObjects);
}

void ClickerManager::Activate(const EntityData& record) {
    if (const Ref<EntityGroup> group = RequireGroup(record)) Activate(*group);
}

void ClickerManager::Activate(const EntityClicker& entity) { Activate(entity.EntityData()); }

void ClickerManager::Activate(EntityGroup& group) {
    if (!CheckConditions(group)) return;
    const std::vector<OpenZone> zones = OpenLand::OpenZones();
    // Picking needs at least one zone and one record.
    if (zones.empty() || group.Clickers.empty()) return;
    for (auto count = group.AvailableCount() - std::ssize(GetGroupEntities(group)); count > 0; --count) {
        const Ref<EntityData>& record = Random::Shared().Pick(group.Clickers);
        const Vec3 position = ExBounds::GetRandomPoint(Random::Shared().Pick(zones).border);
        // Usages grows only if an entity was really created. A failed attempt still uses up its
        // turn, so the loop can't run forever.
        if (EntityBase::Create(record, position, {.controller = PlayerEntities::Current()})) ++group.Usages;
    }
}

void ClickerManager::Activate(PrefabGroup& group) {
    if (!CheckConditions(group)) return;
    // GetSpawner returns a copy, so shuffling leaves the stored links in their order. All the
    // linked areas draw on the one budget of the group.
    std::vector<Ref<ClickerArea>> linked = GetSpawner(group.Index());
    Random::Shared().Shuffle(linked);
    for (const Ref<ClickerArea>& area : linked) {
        if (area) {
            area->Activate(group.Index(), false);
        } else {
            Log::Warning("link not initialized");
        }
    }
}

void ClickerManager::ActivateOne(PrefabGroup& group) {
    std::vector<Ref<ClickerArea>> linked = GetSpawner(group.Index());
    // Lost areas are removed first, so the random choice can't land on one.
    std::erase(linked, nullptr);
    // Conditions are tested before the areas, so a group that lacks its quest joins the waiting
    // list even if it has no area.
    if (CheckConditions(group) && !linked.empty()) Random::Shared().Pick(linked)->Activate(group.Index(), true);
}

// Taps ----------------------------------------------------------------------------------------------------------------

bool ClickerManager::DoClick(ClickerObject& object) {
    const Ref<PrefabGroup> group = object.Group();
    if (!group || (group->NeedUnlockArea && !object.IsOverOpenLand())) return false;
    if (!Accept({*group, &object.Info(), nullptr, &object.GetObject()})) return false;
    // The place is freed only after the tap was accepted. A refused tap leaves the object in its
    // area and starts no respawn.
    if (object.Area()) object.Area()->Deactivate(object);
    Start(RespawnLater(group));
    return true;
}

bool ClickerManager::DoClick(EntityClicker& entity) {
    const Ref<EntityGroup> group = RequireGroup(entity.EntityData());
    // Accept comes last because it pays and records; the checks before it change nothing. Unlike a
    // tapped object, an entity gets no delayed replacement from here.
    return group && Player::Current()->Level() >= group->UnlockLevel &&
           Accept({*group, nullptr, &entity, entity.ViewGameObject()});
}

bool ClickerManager::Accept(const Click& click) {
    // Listeners can refuse the tap before anything is paid. With no listeners it is accepted.
    if (!OnClicked.AllOr(true, click)) return false;
    ClickerGroup& group = click.group;
    if (!group.Drop.empty()) {
        PlayerItems::Current()->AddItems(ItemLight::AsItems(group.Drop), click.object.Get(), ProcessMethod::NoCheck);
    }
    if (!group.CollectSound.empty()) AudioController::Play(group.CollectSound);
    Deactivate(group);
    // The click is charged to the group's budget, which AvailableCount reads through the same save
    // data.
    ClickerSavedata::Current()->AddClick(group);
    return true;
}

// The group is taken by value because the coroutine outlives the caller's local variable.
Routine<> ClickerManager::RespawnLater(Ref<PrefabGroup> group) {
    co_await RealSeconds(Random::Shared().Between(5, 10));
    // Level, quest, budget and free space are all tested again after the wait. If one of them
    // fails, this replacement is dropped and not retried.
    ActivateOne(*group);
}

// Look-ups ------------------------------------------------------------------------------------------------------------

Ref<ClickerArea> ClickerManager::operator[](int index) const {
    const auto found = std::ranges::find_if(areas, [&](const auto& area) { return area && area->Index() == index; });
    return found != areas.end() ? *found : nullptr;
}

Ref<EntityGroup> ClickerManager::FindGroup(const EntityData& record) const {
    // Records are compared by address. If a record was linked to several groups, the first link
    // wins.
    const auto found = std::ranges::find(groupLinks, &record, [](const auto& link) { return link.first.Get(); });
    return found != groupLinks.end() ? found->second : nullptr;
}

Ref<EntityGroup> ClickerManager::RequireGroup(const EntityData& record) const {
    const Ref<EntityGroup> group = FindGroup(record);
    if (!group) Log::Warning("Clicker {} is not in any groups!", record.Name());
    return group;
}

std::vector<Ref<ClickerArea>> ClickerManager::GetSpawner(int index) const {
    // `find` is used because the index operator would add an empty entry for an unknown group, and
    // can't be called in a const method.
    const auto found = group2Areas.find(index);
    return found != group2Areas.end() ? found->second : std::vector<Ref<ClickerArea>>();
}

int ClickerManager::GetMaxCount(const EntityData& record) const {
    const Ref<EntityGroup> group = FindGroup(record);
    return group ? group->MaxCount : 0;
}

std::vector<int> ClickerManager::FindProducer(const Ref<ItemData>& item) const {
    std::vector<int> indexes;
    for (const Ref<ClickerGroup>& group : allGroups) {
        // The null test keeps an unknown item from matching a drop whose own item is missing.
        if (item && std::ranges::count(group->Drop, item, &ItemLight::data) > 0) indexes.push_back(group->Index());
    }
    return indexes;
}

std::vector<int> ClickerManager::GetProducer(int itemId) const {
    const auto position = static_cast<size_t>(itemId);
    // The prepared table comes first, so after a change to any drop FindProducers must run again.
    // Ids past its end, and negative ones through the cast, are searched for directly.
    return position < producers.size() ? producers[position].List : FindProducer(Item::Get(itemId));
}

void ClickerManager::FindProducers() {
    producers.clear();
    for (const Ref<ItemData>& item : ItemDatabase::Instance()->Entries()) {
        const auto position = static_cast<size_t>(item->ID());
        // The table is indexed by item id and may have gaps: ids 2 and 5 give six entries, four of
        // them with empty lists.
        if (position >= producers.size()) producers.resize(position + 1);
        producers[position].List = FindProducer(item);
    }
}

std::vector<Ref<SceneObject>> ClickerManager::GetGroupEntities(const ItemData& item, bool readyOnly) const {
    return GetGroupEntities(GetProducer(item.ID()), readyOnly);
}

std::vector<Ref<EntityClicker>> ClickerManager::GetGroupEntities(const EntityData& record) const {
    const Ref<EntityGroup> group = FindGroup(record);
    return group ? GetGroupEntities(*group) : std::vector<Ref<EntityClicker>>();
}

std::vector<Ref<EntityClicker>> ClickerManager::GetGroupEntities(const EntityGroup& group) {
    return PlayerEntities::Current()->FindAll<EntityClicker>([&](const EntityClicker& entity) {
        return std::ranges::count(group.Clickers, &entity.EntityData(), &Ref<EntityData>::Get) > 0;
    });
}

std::vector<Ref<ClickerObject>> ClickerManager::GetGroupEntities(const PrefabGroup& group) {
    std::vector<Ref<ClickerObject>> objects = ClickerObject::Existing();
    // The list is filtered as a local copy, so the objects that other groups own stay in the
    // shared one.
    std::erase_if(objects, [&](const Ref<ClickerObject>& object) { return object->Group().Get() != &group; });
    return objects;
}

std::vector<Ref<SceneObject>> ClickerManager::GetGroupEntities(const std::vector<int>& indexes, bool readyOnly) const {
    std::vector<Ref<SceneObject>> found;
    for (const int index : indexes) {
        if (const Ref<PrefabGroup> ofObjects = FindGroup<PrefabGroup>(index)) {
            for (const Ref<ClickerObject>& each : GetGroupEntities(*ofObjects)) found.emplace_back(&each->GetObject());
        } else if (const Ref<EntityGroup> ofEntities = FindGroup<EntityGroup>(index); ofEntities && !readyOnly) {
            for (const Ref<EntityClicker>& each : GetGroupEntities(*ofEntities))
                found.push_back(each->ViewGameObject());
        }
    }
    // An entity may have no view object at the moment.
    std::erase(found, nullptr);
    return found;
}

// Answers the player's question of where to get an item.
void ClickerManager::AddProducers(ExItems::ProducerSearch& search) {
    using enum ExItems::ProducerType;
    const std::vector<int> indexes = GetProducer(search.itemId);
    if (ExEnum::HasAnyFlags(search.types, Clicker)) {
        std::vector<Ref<SceneObject>> objects = GetGroupEntities(indexes, true);
        for (const Ref<ItemObject>& lying : ItemObject::Items()) {
            if (lying->Item() && lying->Item()->ID() == search.itemId) objects.emplace_back(&lying->GetObject());
        }
        // Entities are offered only as a second choice, when neither a waiting object nor an item
        // on the ground was found.
        if (objects.empty()) objects = GetGroupEntities(indexes, false);
        for (const Ref<SceneObject>& object : objects) search.found.push_back({object, Clicker});
    }
    if (ExEnum::HasAnyFlags(search.types, SpawnZone)) {
        for (const int index : indexes) {
            // Areas are offered whether or not they hold an object now, so the player can be led
            // to where one will appear.
            for (const Ref<ClickerArea>& area : GetSpawner(index)) {
                if (area) search.found.push_back({&area->GetObject(), SpawnZone});
            }
        }
    }
    // If several groups yield the item, the message of the first is the only one considered.
    const Ref<ClickerGroup> first = indexes.empty() ? nullptr : FindGroup(indexes.front());
    if (first && first->NotFoundMessage.IsAssigned()) search.notFoundMessage = first->NotFoundMessage.Text();
}

Routine<> ClickerManager::ShowAppearTimer(Ref<PrefabGroup> group) {
    const double time = group ? ClickerSavedata::Current()->GetNextTimeAppear(*group) : -1;
    // The -1 of a missing group lies in the past, so it ends here too, as does a time that has
    // already gone by.
    if (time < Time::Now()) co_return;
    const auto message = [time] {
        // The countdown stops at zero if the text outlasts the wait.
        const int seconds = static_cast<int>(std::max(time - Time::Now(), 0.0));
        return Language::Get("clickers_not_found", {Language::SecToTime(seconds)});
    };
    SoaringText::Show(message(), 2.5f);
    // The instance is fetched again on every pass because the text may have been destroyed during
    // the frame in between.
    while (SoaringText::Instance() && SoaringText::Instance()->IsActive()) {
        SoaringText::Instance()->UpdateText(message());
        co_await Frame();
    }
}

}  // namespace Tolvar::SDK
