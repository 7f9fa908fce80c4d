#pragma once

#include <unordered_set>

#include "core/runtime/Deadline.h"
#include "core/runtime/UnlockCondition.h"
#include "engine/events/Subscriptions.h"
#include "entities/components/CustomComponent.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// A repair attached to a single entity, which is `BROKEN` until the repair is complete. Unlike `ComponentRepairable`,
/// it is saved with its packs and remembers which of them a started repair uses.
class CCRepairable final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCRepairable>& type);

    enum class State { Broken, InProgress, Ready, Complete };

    /// The terms ("pack") of one repair.
    struct BuildPrice {
        static void Describe(TypeBuilder<BuildPrice>& type);

        int maxCount = 1;                    // how many repaired entities of the record the pack covers
        Shared<UnlockCondition> conditions;  // optional
        int buildTime = 0;                   // seconds
        std::vector<ItemLight> startPrice, finalizePrice;
        std::vector<ItemLight> rewards;  // Not granted by the repair itself.
        std::string paymentTag = "repair";
    };

    State GetState() const;
    /// Returns the pack that applies now, or null if none does.
    const BuildPrice* RepairingData() const;
    const Deadline& RepairingFinishTime() const { return repairingFinishTime; }
    /// Whether the repair is free.
    bool IsUnlockable() const;

    void Init(EntityBase& entity) override;
    void DeInit() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    friend class CCRepairableController;

    /// `pack` must be one of this component's packs.
    void UseThisPack(const BuildPrice& pack);
    void Check();

    std::vector<BuildPrice> repairingDataPacks;

    Deadline repairingFinishTime;
    bool isRepaired = false;
    int usedRepairingDataPack = -1;
    Subscriptions subscriptions;
};

/// The operations on entities that have a `CCRepairable`. They do nothing for other entities.
class CCRepairableController {
public:
    /// Start-up hook, which makes every profile load call `Preparing`.
    static void Init();
    /// Empties the register.
    static void Preparing();

    /// `OnRepairFinished` is raised by every check that finds the repair ready.
    static StaticEvent<EntityBase&> OnRepairStart, OnRepairFinished, OnRepairComplete;

    static bool IsRepairable(const EntityBase& owner) { return static_cast<bool>(GetRepairData(owner)); }
    static Ref<CCRepairable> GetRepairData(const EntityBase& owner);
    /// Returns `Complete` for an entity without the component.
    static CCRepairable::State GetRepairState(const EntityBase& owner);

    /// The register holds, for each record id, the entities whose repair had started or was complete when their
    /// component was initialised. Repairs made since then don't count until the next load.
    using Repaired = std::unordered_set<Ref<EntityBase>>;
    static const Repaired& GetRepairedComponents(int recordId);
    static int GetRepairedCount(int recordId) { return static_cast<int>(GetRepairedComponents(recordId).size()); }
    static void MarkAsRepaired(EntityBase& owner);
    static void UnMarkAsRepaired(EntityBase& owner);

    static bool CheckConditions(const CCRepairable::BuildPrice& pack, bool showLockMessage = false);
    /// Offers the repair to the player, or shows why it is locked.
    static void RepairStart(EntityBase& owner);
    /// Like `RepairStart`, but ignores the pack's condition.
    static void TryRepairStart(EntityBase& owner);
    /// Charges the start price and starts the timer.
    static void ConfirmRepair(EntityBase& owner);
    static void StartTimer(EntityBase& owner);
    /// Completes the repair, after asking for the finalize price if there is one.
    static void RepairComplete(EntityBase& owner);
    static void MakeRepaired(EntityBase& owner);
    /// Makes a running repair ready, free of charge and without raising an event.
    static void RepairSpeedUp(EntityBase& owner);
    /// Reports a ready repair, schedules a check for the end of a running one, or starts an unlocked free one.
    static void CheckState(EntityBase& owner);
};

}  // namespace Tolvar::SDK
