#pragma once

#include <unordered_map>

#include "entities/base/EntityBase.h"
#include "entities/registry/EntitiesData.h"
#include "entities/views/EntitiesShowHandler.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// Owns all entities of a player in the present scene: numbers them, finds them, starts, shows, updates and saves them.
class PlayerEntities final : public PlayerStored<PlayerEntities> {
public:
    static constexpr const char* NameShort = "en";
    static constexpr const char* NameFull = "Entities";
    static void Describe(TypeBuilder<PlayerEntities>& type);

    /// The entities of a load have been shown.
    static StaticEvent<PlayerEntities&> OnLoaded;
    /// Views are still to be made.
    static bool Loading();

    // Finding; all in the order of their making -----------------------------------------------------------------------

    const std::vector<Shared<EntityBase>>& GetEntities() const { return entities; }
    Ref<EntityBase> GetEntityByID(EntityID id) const;
    /// Of one record.
    const std::vector<Ref<EntityBase>>& GetEntities(const EntityData& data) const;
    Ref<EntityBase> GetEntity(const EntityData& data) const;
    /// Of a folder's category.
    std::vector<Ref<EntityBase>> GetEntities(int32_t category) const;
    Ref<EntityBase> GetEntity(std::string_view name) const;
    template<class T = EntityBase, class F>
    std::vector<Ref<T>> FindAll(F&& match) const {
        std::vector<Ref<T>> found;
        for (const Shared<EntityBase>& entity : entities) {
            if (T* cast = dynamic_cast<T*>(entity.Get()); cast != nullptr && match(*cast)) found.emplace_back(cast);
        }
        return found;
    }
    template<class T>
    std::vector<Ref<T>> FindAll() const {
        return FindAll<T>([](const T&) { return true; });
    }
    template<class T = EntityBase, class F>
    Ref<T> FindFirst(F&& match) const {
        for (const Shared<EntityBase>& entity : entities) {
            if (T* cast = dynamic_cast<T*>(entity.Get()); cast != nullptr && match(*cast)) return cast;
        }
        return nullptr;
    }
    template<class T>
    Ref<T> FindFirst() const {
        return FindFirst<T>([](const T&) { return true; });
    }
    /// Its number among those of its record, from 1.
    int GetEntityNo(const EntityBase& entity) const;

    // What the player has put away ------------------------------------------------------------------------------------

    const std::vector<Ref<EntityData>>& GetEntitiesInStorage() const { return entitiesInStorage; }
    /// Takes it off the map.
    void AddEntityInStorage(EntityBase& entity);
    void AddEntityInStorage(const EntityData& data);
    void RemoveEntityFromStorage(const EntityData& data);

    // What designers placed -------------------------------------------------------------------------------------------

    static const EntityDefaultCache* GetDefaults(EntityID id);
    static bool GetOriginalFlipped(EntityID id);

    // For EntityBase --------------------------------------------------------------------------------------------------

    EntityID GetNextID();
    void AddEntity(const Shared<EntityBase>& entity);
    void RemoveEntity(EntityBase& entity, bool isClearing);
    void RegisterStart(EntityBase& entity);
    void RegisterShow(EntityBase& entity);
    /// Another record is in force for it.
    void MoveEntity(EntityBase& entity, const EntityData& from, const EntityData& to);
    /// Creates the defaults that this one has hidden.
    void UpdateHidden(const EntityBase& removed);

    /// One round of all updates now.
    void ForceUpdate();

    SerializationSystem GetSerializationSystem() const override { return SerializationSystem::MultiScene; }
    void OnActivated() override;
    void OnDeactivated() override;
    void Unload() override;
    Shared<JsonObject> SerializeScene() override;
    void DeserializeScene(const Shared<JsonObject>& saved) override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
    void DeserializeCompatibility(const Shared<JsonObject>& data, const Shared<JsonObject>& sceneData, bool isMainScene,
                                  SerializationSystem previous) override;

    void OnFilled() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDestroy() override;

private:
    static constexpr int START_ID = 10, CurrentSaveVersion = 5;

    void ShowAll();
    Routine<> CallStart();
    Routine<> CallShow();

    static Shared<EntitiesData> Defaults();
    Shared<JsonArray> SerializeEntities(bool isGlobal, std::vector<EntityID>& removed, std::vector<int>& freed) const;
    void DeserializeEntities(const Shared<JsonObject>& section, bool isGlobal);
    void CreateDefaults(const EntitiesData& designed, std::vector<EntityID>& removed, bool wasPlayed);
    void ReserveIDs(const JsonArray& records);
    void CreateSaved(const JsonArray& records);
    void FinishLoading();

    std::vector<Shared<EntityBase>> entities;
    std::unordered_map<EntityID, Ref<EntityBase>> id2entity;
    std::vector<std::vector<Ref<EntityBase>>> existingCached;  // by the ids of records
    std::vector<Ref<EntityData>> entitiesInStorage;
    std::vector<EntityID> removedScene, removedGlobal;
    std::vector<int> freeIDs;
    int maxId = START_ID;

    std::vector<Ref<EntityBase>> entitiesToStart;
    Shared<EntitiesShowHandler> showViewHandler = MakeShared<EntitiesShowDefault>();
    RoutineRef<> startRoutine, showRoutine;
    Shared<EntitiesData> globals = MakeShared<EntitiesData>();
};

}  // namespace Tolvar::SDK
