#pragma once

#include <unordered_set>

#include "engine/events/Subscriptions.h"
#include "entities/components/CustomComponent.h"
#include "entities/repair/Repair.h"

namespace Tolvar::SDK {

/// A repair attached to a single entity, which is `BROKEN` until the repair is complete. Unlike `ComponentRepairable`,
/// it is saved with its packs and remembers which of them a started repair uses.
class CCRepairable final : public CustomComponent, public Repair {
public:
    static void Describe(TypeBuilder<CCRepairable>& type);

    static Ref<CCRepairable> Of(const EntityBase& entity);

    struct BuildPrice : RepairPack {
        static void Describe(TypeBuilder<BuildPrice>& type);

        int maxCount = 1;  // how many repaired entities of the record the pack covers
    };

    const BuildPrice* RepairingData() override;
    void SetRepairingFinishTime(const Deadline& end) override;

    void Init(EntityBase& entity) override;
    void DeInit() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    EntityBase& Target() const override { return *Owner(); }
    void Ask(const ItemList& price, Action<> confirm) override;
    void Announce(State reached) override;
    /// `pack` must be one of this component's packs.
    void UseThisPack(const BuildPrice& pack);
    void Check() { CheckState(); }

    std::vector<BuildPrice> repairingDataPacks;

    int usedRepairingDataPack = -1;
    Subscriptions subscriptions;
};

/// The operations on entities that have a `CCRepairable`. They do nothing for other entities.
class CCRepairableController : public RepairSteps<CCRepairable> {
public:
    /// Start-up hook, which makes every profile load call `Preparing`.
    static void Init();
    /// Empties the register.
    static void Preparing();

    /// `OnRepairFinished` is raised by every check that finds the repair ready.
    static StaticEvent<EntityBase&> OnRepairStart, OnRepairFinished, OnRepairComplete;

    static bool IsRepairable(const EntityBase& owner) { return static_cast<bool>(GetRepairData(owner)); }
    static Ref<CCRepairable> GetRepairData(const EntityBase& owner) { return CCRepairable::Of(owner); }
    /// Returns `Complete` for an entity without the component.
    static CCRepairable::State GetRepairState(const EntityBase& owner);

    /// The register holds, for each record id, the entities whose repair had started or was complete when their
    /// component was initialised. Repairs made since then don't count until the next load.
    using Repaired = std::unordered_set<Ref<EntityBase>>;
    static const Repaired& GetRepairedComponents(int recordId);
    static int GetRepairedCount(int recordId) { return static_cast<int>(GetRepairedComponents(recordId).size()); }
    static void MarkAsRepaired(EntityBase& owner);
    static void UnMarkAsRepaired(EntityBase& owner);

    static bool CheckConditions(const CCRepairable::BuildPrice& pack) { return pack.IsUnlocked(); }
    /// Like `RepairStart`, but ignores the pack's condition.
    static void TryRepairStart(EntityBase& owner) { Take(owner, &Repair::Offer); }
    static void MakeRepaired(EntityBase& owner) { Take(owner, &Repair::MakeRepaired); }
    /// Makes a running repair ready, free of charge and without raising an event.
    static void RepairSpeedUp(EntityBase& owner);
};

}  // namespace Tolvar::SDK
