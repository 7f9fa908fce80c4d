#pragma once

#include <optional>
#include <unordered_map>

#include "entities/base/EntityBase.h"
#include "entities/registry/EntitiesData.h"
#include "entities/views/EntitiesShowHandler.h"
#include "player/profile/PlayerStored.h"

namespace Tolvar::SDK {

/// The registry that owns a player's entities in the current scene. It assigns their ids, looks them up, creates their
/// views, and updates and saves them.
class PlayerEntities final : public PlayerStored<PlayerEntities> {
public:
    static constexpr const char* NameShort = "en";
    static constexpr const char* NameFull = "Entities";
    static void Describe(TypeBuilder<PlayerEntities>& type);

    /// Raised after a load, once the views of the loaded entities have been created.
    static StaticEvent<PlayerEntities&> OnLoaded;
    /// Whether any views are still waiting to be created.
    static bool Loading();

    // Lookups. Results are in creation order. -------------------------------------------------------------------------

    const std::vector<Shared<EntityBase>>& GetEntities() const { return entities; }
    Ref<EntityBase> GetEntityByID(EntityID id) const;
    /// Returns the entities created from the record `data`.
    const std::vector<Ref<EntityBase>>& GetEntities(const EntityData& data) const;
    Ref<EntityBase> GetEntity(const EntityData& data) const;
    /// Returns the entities whose database folder has this category.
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
    /// Returns the entity's 1-based index among the entities of the same record.
    int GetEntityNo(const EntityBase& entity) const;

    // Entities in storage ---------------------------------------------------------------------------------------------

    const std::vector<Ref<EntityData>>& GetEntitiesInStorage() const { return entitiesInStorage; }
    int StorageCount() const { return static_cast<int>(entitiesInStorage.size()); }
    /// Removes the entity and everything whose parent it is from the map, and puts them into storage. The player
    /// receives their finished products.
    void AddEntityInStorage(EntityBase& entity);
    void AddEntityInStorage(const EntityData& data);
    void RemoveEntityFromStorage(const EntityData& data);

    // Entities placed by designers ------------------------------------------------------------------------------------

    static const EntityDefaultCache* GetDefaults(EntityID id);
    static std::optional<Vec3> GetDefaultPosition(EntityID id);
    static bool GetOriginalFlipped(EntityID id);

    // Called by EntityBase --------------------------------------------------------------------------------------------

    EntityID GetNextID();
    /// Returns the local id that the next entity gets if no freed one is left.
    int MaxID() const { return maxId; }
    /// Sets `MaxID` to the lowest value above the ids of all living entities that no designer placed.
    void RecalculateMaxID();
    void AddEntity(const Shared<EntityBase>& entity);
    void RemoveEntity(EntityBase& entity, bool isClearing);
    void RegisterStart(EntityBase& entity);
    void RegisterShow(EntityBase& entity);
    /// Updates the lookup tables after the entity's effective record has changed.
    void MoveEntity(EntityBase& entity, const EntityData& from, const EntityData& to);
    /// Creates the default entities that `removed` was hiding.
    void UpdateHidden(const EntityBase& removed);

    /// Runs all component updates immediately.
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
    std::vector<std::vector<Ref<EntityBase>>> existingCached;  // Indexed by record id.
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
