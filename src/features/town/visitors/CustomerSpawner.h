#pragma once

#include <vector>

#include "core/data/Expression.h"
#include "core/runtime/Deadline.h"
#include "engine/events/Subscriptions.h"
#include "engine/scene/Component.h"
#include "entities/base/EntityBase.h"
#include "units/walking/UnitPath.h"

namespace Tolvar::SDK {

/// The paths on which one kind of customer arrives, waits and leaves.
struct UnitPathInfo {
    static void Describe(TypeBuilder<UnitPathInfo>& type);

    Ref<EntityData> Unit;
    Shared<UnitPath> Path = MakeShared<UnitPath>();  // where the customer comes from and leaves to
    Shared<UnitPath> CustomQuestPoint;               // where it waits, if not at the spawner's PlayerBase
};

/// Paces the scene's customers. A customer needs one of a few places, and takes a request from a pool that refills by
/// one every cooldown, also while the game is closed.
///
/// The static functions act on the scene's spawner. Without one there are no places and no requests.
class CustomerSpawner final : public Component {
public:
    static void Describe(TypeBuilder<CustomerSpawner>& type);

    /// Raised with the number of free requests when it changes or a place is freed. Handlers may change it again.
    static StaticEvent<int> OnQuestPoolChanged;

    static int MaxCustomers() { return instance ? instance->maxCustomers : 0; }
    static int QuestPoolSize();
    static int QuestPoolCooldown();
    static int CurrentQuestPool() { return instance ? instance->currentQuestPool : 0; }
    static void SetCurrentQuestPool(int count);
    /// Returns when the next refill is due. It isn't set if none is.
    static Deadline QuestPoolUpdateTime();

    // Places ----------------------------------------------------------------------------------------------------------

    /// Says whether a place comes with a request from the pool.
    enum class PoolUse { Counted, Free };
    static int ActiveCount() { return instance ? static_cast<int>(instance->activePool.size()) : 0; }
    static bool IsActive(const EntityBase& entity);
    static bool CanTakePosition(const EntityBase& entity, PoolUse use);
    static void TakePosition(EntityBase& entity, PoolUse use);
    /// With PoolUse::Counted, the request goes back to the pool.
    static void FreePosition(const EntityBase& entity, PoolUse use);

    /// Creates the missing customers of `player` and removes duplicates.
    void RestoreNPC(Player& player);
    /// Adds an entry with an empty path for each kind of `customerCategory` that has none. This is a designer's tool.
    void AddLackingNPC();

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool IsFull() const { return currentQuestPool + std::ssize(activePool) >= QuestPoolSize(); }
    void StartCooldown();
    Routine<> Refill();
    void OnPlayerLeveled();
    void FillData(EntityBase& entity);
    void Clear();
    Value Serialize() const;
    void Deserialize(const Value& section);

    static constinit Ref<CustomerSpawner> instance;

    uint8_t maxCustomers = 2;
    StringHashed customerCategory;
    Expression questPoolSize = "floor(3 + L*0.1)", questPoolCooldown = "300";  // "L" is the player's level
    Shared<UnitPath> PlayerBase = MakeShared<UnitPath>();
    std::vector<UnitPathInfo> Pathes;

    std::vector<Ref<EntityBase>> activePool;  // the customers that hold a place
    int currentQuestPool = 0;
    Deadline questPoolUpdateTime;
    RoutineRef<> cooldownRoutine;
    Subscriptions subscriptions, whileEnabled;
};

}  // namespace Tolvar::SDK
