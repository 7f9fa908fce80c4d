#pragma once

#include <deque>

#include "engine/events/Subscriptions.h"
#include "entities/registry/EntitiesTransfer.h"
#include "entities/repair/ComponentRepairable.h"
#include "entities/repair/IUnlockable.h"
#include "items/tasks/QuestInfo.h"
#include "town/visitors/EntityTourist.h"
#include "units/animals/EntityAnimal.h"
#include "units/animals/EntityYard.h"

namespace Tolvar::SDK {

/// An enclosure of the zoo. Its repair brings the first animal, and from then on it keeps requesting items for its
/// animals. The generator's formulas get their number as the argument `UC`.
class EntityAviary final : public EntityYard, public IUnlockable, public ITouristSight {
public:
    static void Describe(TypeBuilder<EntityAviary>& type);

    /// Raised when a request is taken. It is null if the generator is missing.
    static StaticEvent<EntityAviary&, const Shared<QuestInfo>&> OnGlobalQuestChanged;
    /// Raised when the rewards of a request have been paid.
    static StaticEvent<EntityAviary&, const Shared<QuestInfo>&> OnGlobalQuestComplete;

    // Requests --------------------------------------------------------------------------------------------------------

    Ref<TaskData> Generator() const;
    const Shared<QuestInfo>& Quest() const { return quest; }
    /// Takes a request if the aviary is repaired, holds none and its cooldown is over.
    void TryTakeQuest();
    /// Restarts the cooldown and pays the rewards. The caller must already have taken the requested items.
    bool TryCompleteQuest();

    // Repair ----------------------------------------------------------------------------------------------------------

    int GetUnlockLevel() const override;
    bool IsRepaired() const override { return !repairData->IsBroken(); }
    void SetRepaired(bool value);
    ItemList GetPrice() const override;
    Event<IUnlockable&>& OnRepaired() override { return repaired; }
    void TryRepair() { ComponentRepairable::RepairStart(*this); }
    const ComponentRepairableData::BuildPrice* RepairInfo() const { return repairData->RepairingData(); }

    /// Returns the path cells around the aviary in turn, or the point before its entrance if there are none.
    Vec3 GetPositionNear() override;

    void UnitAdd(const Ref<EntityAnimal>& unit, bool asNewUnit) override;
    void Destroy(EntityDestruction destruction = {}) override;
    Shared<JsonObject> Serialize() override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void Init() override;
    void OnViewEnable() override;
    void OnViewDisable() override;

    bool OnTap(bool isOwn);
    void NoteRepaired(EntityBase& entity);
    void OpenForAnimals();

    // Read from the data file.
    int generator = -1;
    int cooldown = 300;  // seconds

    int64_t startTime = -1;  // The `Clocks::time` at which the cooldown began, or -1 if none is running.
    Shared<QuestInfo> quest;
    Ref<ComponentRepairableData> repairData;
    Event<IUnlockable&> repaired;
    std::deque<Vec3> availiableNodesAround;
    Subscriptions subscriptions;
};

/// A request of the zoo, together with the aviary and the tourist that it concerns.
struct ZooQuest {
    Ref<EntityAviary> Target;
    Shared<SDK::QuestInfo> QuestInfo;
    Ref<Sprite> Icon;
    Ref<EntityTourist> Owner;
};

/// An animal that lives in an aviary. It can be bought or moved to the zoo only while an aviary has room for it.
class EntityZooAnimal final : public EntityAnimal, public ITransferable {
public:
    static void Describe(TypeBuilder<EntityZooAnimal>& type);
    /// Start-up hook, which makes the shop ask HasRoomFor.
    static void SubscribeEvents();

    /// Returns whether the current player's open aviaries can take one more animal of `kind`.
    static bool HasRoomFor(const SDK::EntityData& kind);
    bool CanAdd() const override;

private:
    void Init() override;
    void Deinit() override;
    void NoteComplete(EntityBase& building);
};

}  // namespace Tolvar::SDK
