#pragma once

#include "entities/base/EntityBase.h"
#include "entities/upgrades/UpgradeData.h"

namespace Tolvar::SDK {

/// Interface of an entity class that `EntitiesTransfer` can create.
class ITransferable {
public:
    virtual ~ITransferable() = default;
    /// Returns whether there is room for one more. It is called on the record's prototype, not on a living entity.
    virtual bool CanAdd() const = 0;
};

/// Base of the components that keep entities in the profile until the player visits the scene where they belong. There
/// is one instance of each subclass, in the persistent scene.
class SceneTransferBase : public Component {
public:
    static void Describe(TypeBuilder<SceneTransferBase>& type);

    void OnCreate() override;
    void OnDestroy() override;

protected:
    explicit SceneTransferBase(const char* sectionKey) : key(sectionKey) {}

    bool IsInTargetScene() const;
    /// Called when the current player's profile has loaded in the target scene.
    virtual void OnArrival() = 0;

    /// The pending entries, as they are saved. Each is an object with the record id under "id".
    JsonArray entries;

private:
    void PlayerOnLoadFinished(Player& player);

    std::string targetScene;

    const char* key;
    bool ownsKey = false;
};

/// Queues records, of which new entities are created in the target scene as soon as there is room.
class EntitiesTransfer final : public SceneTransferBase {
public:
    static void Describe(TypeBuilder<EntitiesTransfer>& type);
    static const Ref<EntitiesTransfer>& Instance() { return instance; }

    EntitiesTransfer() : SceneTransferBase("trans") {}

    void Add(const EntityData& record);
    /// Creates an entity for each queued record that has room. The others stay queued.
    void CheckTransfer();

    void OnCreate() override;

private:
    void OnArrival() override { CheckTransfer(); }

    static inline constinit Ref<EntitiesTransfer> instance;
};

/// Keeps saved entities and restores them in the target scene, unless that already has one of the same record.
class EntityPremiumSceneSwitcher final : public SceneTransferBase {
public:
    static void Describe(TypeBuilder<EntityPremiumSceneSwitcher>& type);
    static const Ref<EntityPremiumSceneSwitcher>& Instance() { return instance; }

    EntityPremiumSceneSwitcher() : SceneTransferBase("transNew") {}

    /// Keeps the entity's present state. The entity itself stays where it is.
    void Add(EntityBase& entity);
    void SwitchScene();

    void OnCreate() override;

private:
    void OnArrival() override;
    Routine<> LoadingRoute();
    static void CreateEntity(const EntityData& record, const Shared<JsonObject>& saved);

    static inline constinit Ref<EntityPremiumSceneSwitcher> instance;

    RoutineRef<> loading;
};

/// An upgrade that moves its entity to another scene through the `EntityPremiumSceneSwitcher`.
class UpgradeSceneSwitch final : public UpgradeData {
public:
    static void Describe(TypeBuilder<UpgradeSceneSwitch>& type);

    Description GetDescription() const override;

private:
    void OnActivated() override;
    void OnDeactivated() override {}
    static void ApplySwitch(EntityBase& entity);

    std::string targetScene;
};

}  // namespace Tolvar::SDK
