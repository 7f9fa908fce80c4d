/*
 * Owns the entities of one player and keeps the lookup tables by id and by record in step with the
 * main list. AddEntity and RemoveEntity are where entities enter and leave, and MoveEntity refiles
 * one whose record changes. New entities are started and shown by two routines that wait a frame
 * and then handle what has been registered, and OnLoaded follows the first show of a loading
 * profile. Removed designer-placed entities are remembered by id, while the numbers of other
 * entities are reused. Unload empties everything in a fixed order.
 */
#include "entities/registry/PlayerEntities.h"

#include <algorithm>

#include "core/config/SceneData.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"
#include "entities/components/ComponentsManager.h"
#include "entities/production/ComponentJobQueue.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

constinit StaticEvent<PlayerEntities&> PlayerEntities::OnLoaded;

void PlayerEntities::Describe(TypeBuilder<PlayerEntities>& type) {
    type.Name("Tolvar.SDK.PlayerEntities")
        .Base<PlayerStored<PlayerEntities>>()
        .Field("globals", &PlayerEntities::globals)
        .Field("showViewHandler", &PlayerEntities::showViewHandler);
}

void PlayerEntities::OnFilled() {
    if (!globals || globals->isGlobal) return;
    globals->isGlobal = true;
    // The ids in the list contain the global flag, so they and the index must be derived again
    // once it is set.
    globals->OnFilled();
}

// Updates -------------------------------------------------------------------------------------------------------------

void PlayerEntities::OnCreate() {
    for (const Shared<ComponentController>& kind : ComponentsManager::GetComponents()) kind->OnInit();
}

// Resumes the work that was pending when the component was disabled.
void PlayerEntities::OnEnable() {
    if (!entitiesToStart.empty()) startRoutine = Start(CallStart());
    if (!showViewHandler->IsEmpty()) ShowAll();
}

// The controllers are shared by all players, so only the active registry updates them.
void PlayerEntities::OnUpdate() {
    if (Active() != this) return;
    for (const Shared<ComponentController>& kind : ComponentsManager::GetComponents()) kind->Update(Time::Delta());
}

void PlayerEntities::ForceUpdate() {
    for (const Shared<ComponentController>& kind : ComponentsManager::GetComponents()) kind->ForceUpdate(Time::Delta());
}

void PlayerEntities::RegisterStart(EntityBase& entity) {
    entitiesToStart.emplace_back(&entity);
    // A running routine needs no restart, as its loop also reaches entities appended while it
    // works.
    if (!startRoutine.IsRunning()) startRoutine = Start(CallStart());
}

Routine<> PlayerEntities::CallStart() {
    co_await Frame();
    // Start may register further entities and so make the vector grow. An index and a copied Ref
    // survive that, where an iterator or a reference into the vector would not.
    for (size_t i = 0; i < entitiesToStart.size(); ++i) {
        const Ref<EntityBase> entity = entitiesToStart[i];
        if (!entity || entity->IsDestroyed()) continue;
        // One entity that throws must not keep the rest from starting.
        try {
            entity->Start();
        } catch (...) {
            Log::Error("{}: {}", entity->ToString(), Engine::Describe(std::current_exception()));
        }
    }
    entitiesToStart.clear();
    startRoutine = {};
}

void PlayerEntities::RegisterShow(EntityBase& entity) {
    showViewHandler->RegisterShow(entity);
    ShowAll();
}

void PlayerEntities::ShowAll() {
    if (!showRoutine.IsRunning()) showRoutine = Start(CallShow());
}

Routine<> PlayerEntities::CallShow() {
    // This is noted before the wait, since afterwards the player is loaded in either case. Only a
    // routine that began during loading raises OnLoaded.
    const bool isOfLoad = !GetPlayer()->IsLoaded();
    do {
        // At least one frame passes even for a loaded player, so entities registered in the same
        // frame are shown together.
        co_await Frame();
    } while (!GetPlayer()->IsLoaded());
    co_await showViewHandler->ShowRoutine();
    // The handle is cleared before the event, so that handlers see Loading() as false and can have
    // a new show routine started.
    showRoutine = {};
    if (isOfLoad) OnLoaded.Raise(*this);
}

bool PlayerEntities::Loading() { return Active() && Active()->showRoutine.IsRunning(); }

void PlayerEntities::OnActivated() {
    // The loop runs over a copy, because creating a view may add or remove entities.
    for (const Shared<EntityBase>& entity : std::vector(entities)) entity->ViewObjectCreate();
}

void PlayerEntities::OnDeactivated() {
    for (const Shared<EntityBase>& entity : std::vector(entities)) entity->ViewObjectDestroy();
}

void PlayerEntities::Unload() {
    // Pending work is dropped first, so neither routine touches an entity that is being destroyed.
    // All views go before the first entity does, and the copied list keeps the entities alive
    // until both loops are done.
    showViewHandler->Clear();
    entitiesToStart.clear();
    showRoutine.Stop();
    startRoutine.Stop();
    const std::vector<Shared<EntityBase>> all = entities;
    for (const Shared<EntityBase>& entity : all) {
        Guard(this, [&] { entity->ViewObjectDestroy(); });
    }
    for (const Shared<EntityBase>& entity : all) {
        // RemoveEntity does nothing while clearing; the tables are emptied together below.
        Guard(this, [&] { entity->Destroy({.isClearing = true}); });
    }
    entities.clear();
    id2entity.clear();
    existingCached.clear();
    entitiesInStorage.clear();
    removedScene.clear();
    removedGlobal.clear();
    freeIDs.clear();
}

void PlayerEntities::OnDestroy() { Unload(); }

// Ids and lookup tables -----------------------------------------------------------------------------------------------

EntityID PlayerEntities::GetNextID() {
    // Freed numbers go out first, in the order they were freed. With 4 and 9 free and maxId 12,
    // the next ids are 4, 9 and 12, and maxId ends at 13.
    if (!freeIDs.empty()) {
        const int freed = freeIDs.front();
        freeIDs.erase(freeIDs.begin());
        return EntityID(freed, {});
    }
    const EntityID next(maxId, {});
    ++maxId;
    return next;
}

void PlayerEntities::RecalculateMaxID() {
    maxId = START_ID;
    for (const Shared<EntityBase>& entity : entities) {
        const EntityID id = entity->GetEntityID();
        // Designer-placed entities are numbered separately and don't count. If the others have 3
        // and 7, maxId becomes 8, unless START_ID is higher.
        if (!id.GetDefault()) maxId = std::max(maxId, id.GetID() + 1);
    }
    std::erase_if(freeIDs, [this](int freed) { return freed >= maxId; });  // they would be given out twice
}

void PlayerEntities::AddEntity(const Shared<EntityBase>& entity) {
    // An entity that already has an id, such as a designer-placed one, keeps it.
    if (entity->id == EntityID()) entity->id = GetNextID();
    entities.push_back(entity);
    id2entity[entity->id] = entity;
    // With the same record on both sides, this simply files the entity under it and enlarges the
    // table if needed.
    MoveEntity(*entity, entity->EntityData(), entity->EntityData());
}

void PlayerEntities::MoveEntity(EntityBase& entity, const EntityData& from, const EntityData& to) {
    const auto listOf = [this](const EntityData& data) -> std::vector<Ref<EntityBase>>& {
        const auto place = static_cast<size_t>(data.ID());
        // The table is indexed by record id. For record 12 a table of 8 lists grows to 13, which
        // invalidates references to its lists, so each list must be used up before listOf is
        // called again.
        if (place >= existingCached.size()) existingCached.resize(place + 1);
        return existingCached[place];
    };
    std::erase(listOf(from), Ref(&entity));
    listOf(to).emplace_back(&entity);
}

void PlayerEntities::RemoveEntity(EntityBase& entity, bool isClearing) {
    if (isClearing) return;
    const EntityID id = entity.GetEntityID();
    if (id2entity.erase(id) == 0) {
        return Log::Error("{} is not a part of controller - can't remove it.", entity.ToString());
    }
    // A designer-placed id is remembered as removed, which UpdateHidden relies on so as not to
    // bring the entity back. Other numbers return to freeIDs, once each, or two entities could get
    // the same id.
    if (id.GetDefault()) {
        (id.GetGlobal() ? removedGlobal : removedScene).push_back(id);
    } else if (std::ranges::find(freeIDs, id.GetID()) == freeIDs.end()) {
        freeIDs.push_back(id.GetID());
    }
    std::erase(existingCached[static_cast<size_t>(entity.EntityData().ID())], Ref(&entity));
    // This gives up the registry's shared reference, so it comes after the lines that still read
    // the entity.
    std::erase(entities, Shared(&entity));
}

// Lookups -------------------------------------------------------------------------------------------------------------

Ref<EntityBase> PlayerEntities::GetEntityByID(EntityID id) const {
    const auto found = id2entity.find(id);
    return found != id2entity.end() ? found->second : nullptr;
}

const std::vector<Ref<EntityBase>>& PlayerEntities::GetEntities(const EntityData& data) const {
    // It is static so that a reference can be returned for a record without a list. Callers get
    // the live list and must copy it if they add or remove entities while going through it.
    static const std::vector<Ref<EntityBase>> emptyList;
    const auto place = static_cast<size_t>(data.ID());
    return place < existingCached.size() ? existingCached[place] : emptyList;
}

Ref<EntityBase> PlayerEntities::GetEntity(const EntityData& data) const {
    const auto& all = GetEntities(data);
    return all.empty() ? nullptr : all.front();
}

std::vector<Ref<EntityBase>> PlayerEntities::GetEntities(int32_t category) const {
    return FindAll([category](const EntityBase& entity) { return entity.EntityData().Category() == category; });
}

Ref<EntityBase> PlayerEntities::GetEntity(std::string_view name) const {
    return FindFirst([name](const EntityBase& entity) { return entity.Name() == name; });
}

int PlayerEntities::GetEntityNo(const EntityBase& entity) const {
    // Counts from 1 by id among entities of the same record: with ids 3, 8 and 10, the one with 8
    // is number 2. The number can change, as removals and reused ids shift the order.
    return static_cast<int>(std::ranges::count_if(
        GetEntities(entity.EntityData()),
        [&entity](const Ref<EntityBase>& other) { return other->GetEntityID() <= entity.GetEntityID(); }));
}

// Entities in storage -------------------------------------------------------------------------------------------------

void PlayerEntities::AddEntityInStorage(EntityBase& entity) {
    // Destroy takes the entity out of the registry, and its record is still read afterwards, so
    // this reference keeps it alive.
    const Shared held(&entity);
    // An entity may destroy what belongs to it, as a yard does with its animals, so those go first.
    for (const Ref<EntityBase>& part : FindAll([&](const EntityBase& each) { return each.Parent() == &entity; })) {
        // Storing one part may have destroyed another from the list. The recursion stores the
        // parts of parts as well.
        if (part && !part->IsDestroyed()) AddEntityInStorage(*part);
    }
    // The storage keeps only the kind of each entity, so the player receives what is ready there.
    if (const auto jobs = entity.GetData<ComponentJobQueueData>()) {
        jobs->ClaimDropAll(false, {}, ProcessMethod::NoCheck);
    }
    entity.Destroy();
    AddEntityInStorage(entity.EntityData());
}

void PlayerEntities::AddEntityInStorage(const EntityData& data) {
    entitiesInStorage.emplace_back(const_cast<EntityData*>(&data));
}

void PlayerEntities::RemoveEntityFromStorage(const EntityData& data) {
    // The storage has one element per stored entity. Only the first match goes, so three of a
    // record become two, and a record that isn't stored changes nothing.
    const auto found = std::ranges::find(entitiesInStorage, &data, [](const auto& stored) { return stored.Get(); });
    if (found != entitiesInStorage.end()) entitiesInStorage.erase(found);
}

// Entities placed by designers ----------------------------------------------------------------------------------------

Shared<EntitiesData> PlayerEntities::Defaults() {
    const auto defaults = SceneData::Get<Shared<EntitiesData>>("en");
    // A scene without such a list gets an empty one, so callers needn't test for null.
    return defaults ? defaults : MakeShared<EntitiesData>();
}

const EntityDefaultCache* PlayerEntities::GetDefaults(EntityID id) {
    if (!id.GetDefault()) return nullptr;
    // The result points into the scene's own list, not into a copy, so it must not be kept beyond
    // the scene's data.
    if (!id.GetGlobal()) return Defaults()->Find(id);
    return Current() ? Current()->globals->Find(id) : nullptr;
}

std::optional<Vec3> PlayerEntities::GetDefaultPosition(EntityID id) {
    const EntityDefaultCache* const defaults = GetDefaults(id);
    return defaults != nullptr ? std::optional(defaults->Position) : std::nullopt;
}

bool PlayerEntities::GetOriginalFlipped(EntityID id) {
    const EntityDefaultCache* const defaults = GetDefaults(id);
    return defaults != nullptr && defaults->IsFlipped;
}

void PlayerEntities::UpdateHidden(const EntityBase& removed) {
    const EntityDefaultCache* const defaults = GetDefaults(removed.GetEntityID());
    if (defaults == nullptr) return;
    const bool isGlobal = removed.IsGlobal();
    // Owns is copied because creating entities runs other code during the loop. If the removed
    // entity owns 7 and 9, and 9 was removed earlier, only 7 appears.
    for (const int number : std::vector(defaults->Owns)) {
        const EntityID id(number, {.isDefault = true, .isGlobal = isGlobal});
        const EntityDefaultCache* const hidden = GetDefaults(id);
        const auto& gone = isGlobal ? removedGlobal : removedScene;
        if (hidden == nullptr || std::ranges::find(gone, id) != gone.end()) continue;
        // The new entity keeps its designer-placed id, so its own removal is remembered in the
        // same way.
        EntityBase::Create(hidden->Entity, hidden->Position, {.id = id, .controller = this});
    }
}

}  // namespace Tolvar::SDK
