#pragma once

#include <string>
#include <vector>

#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

class QuestData;

/// Brings one character of each listed kind into the scene once its conditions hold. The conditions are checked only
/// after a profile load and after a level-up.
class CitizenSpawner final : public Component {
public:
    static void Describe(TypeBuilder<CitizenSpawner>& type);

    struct MobKind {
        static void Describe(TypeBuilder<MobKind>& type);

        const Ref<EntityBase>& Existing() const { return existing; }
        /// Also applies IsTemporary to the entity, overriding the entity's own choice.
        void SetExisting(const Ref<EntityBase>& entity);
        bool IsUnlockedFor(Player& player) const;
        std::string ToString() const { return Entity ? Entity->Name() : "NULL"; }

        Ref<EntityData> Entity;
        int Level = 1;
        std::vector<Ref<QuestData>> NeededQuests;
        std::vector<Ref<EntityData>> PlayerGot;  // The player must own at least one entity of each.
        Vec3 HomePoint;
        bool IsTemporary = false;

    private:
        Ref<EntityBase> existing;
    };

    static const Ref<CitizenSpawner>& Instance() { return instance; }

    bool IsSpawning() const { return isEnabled; }
    /// Turning the spawner off destroys its characters, and turning it on brings them back.
    void SetSpawning(bool isOn);

    /// Restarts the spawning if `player` is the local player.
    void DoSpawn(Player& player);
    void CleanupMobs();

    void OnCreate() override;

private:
    /// Returns the kinds whose conditions `player` meets, in list order.
    std::vector<MobKind*> FilterMobs(Player& player);
    Routine<> Spawn(Ref<Player> player, std::vector<MobKind*> kinds);
    /// Creates the entity, or only its view. Returns false if neither was missing.
    static bool CreateMob(MobKind& kind, PlayerEntities& registry);
    void NoteCreated(EntityBase& entity);
    void NoteDestroyed(EntityBase& entity);

    static constinit Ref<CitizenSpawner> instance;

    std::vector<MobKind> mobs;
    bool isEnabled = true;
    RoutineRef<> loading;
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
