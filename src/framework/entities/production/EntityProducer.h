#pragma once

#include "entities/base/EntityBase.h"
#include "entities/production/EntityProduction.h"
#include "items/inventory/PlayerItems.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;
class ComponentMapObjectData;
class ComponentRepairableData;
class ItemCraftData;

/// Makes things of other things: a mill, a bakery.
class EntityProducer : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityProducer>& type);

    enum class ExtraDropMode { Item, Task };

    // Events of all producers -----------------------------------------------------------------------------------------

    /// Asked before something is collected: one yes is enough.
    static StaticEvent<bool(EntityProducer&)> OnTryCollect;
    /// OnReady and OnIdle also come when it is shown again.
    static StaticEvent<EntityProducer&> OnReady, OnCollect, OnIdle, OnStart, OnBonusEnd;

    /// It got a job.
    Event<> OnStartJob;

    const Ref<ComponentJobQueueData>& Jobs() const { return jobs; }
    const Ref<ComponentMapObjectData>& Map() const { return map; }
    const Ref<ComponentRepairableData>& RepairableData() const { return repairableData; }

    // Starting --------------------------------------------------------------------------------------------------------

    /// Without buying what is missing.
    virtual bool CanStart(const Ref<ItemCraftData>& recipe) const;
    /// Takes the components. When some are missing, the player is asked to buy them: false then, and the job may still
    /// come.
    bool StartJob(const Ref<ItemCraftData>& recipe, bool ignoreComponents = false);
    bool StartJob(const Ref<ItemData>& item);
    /// The first recipe, if it can start.
    bool StartJob();

    // How it is -------------------------------------------------------------------------------------------------------

    bool IsWorking() const;
    /// Something waits to be collected.
    bool IsReady() const;
    /// It may get a job.
    virtual bool IsIdle() const;
    /// No more jobs until something is collected.
    virtual bool DropIsFull() const;
    std::vector<Shared<EntityDrop>> GetDrop() const;

    // Collecting ------------------------------------------------------------------------------------------------------

    /// One drop and all of the same item, or everything when none is given; a single piece with `one`.
    virtual bool TryCollect(const Ref<EntityDrop>& drop = {}, bool one = false);

protected:
    void Init() override;
    void OnViewEnable() override;
    /// Heirs call the base. From here on it knows its jobs.
    virtual void PlayerOnLoaded();
    /// False when they are missing.
    virtual bool RemoveComponents(const ItemCraftData& recipe);
    /// Lets what was collected fly to where it belongs.
    virtual void ShowCollected(const Shared<PlayerItems::EffectStack>& stack);

private:
    void NotePlayerLoaded();
    void NoteBegin() { OnStart.Raise(*this); }
    void NoteFinish() { OnReady.Raise(*this); }
    void NoteBonusEnd() { OnBonusEnd.Raise(*this); }
    void AddJob(int recipeTime, const ItemLight& product);
    void AddExtraDrop();

    Ref<ComponentJobQueueData> jobs;
    Ref<ComponentMapObjectData> map;
    Ref<ComponentRepairableData> repairableData;

    // Set by designers.
    ExtraDropMode mode = ExtraDropMode::Task;
    int extraDropData = -1;  // the id of an item or of a task
    float extraDropChance = 1;
};

/// Takes new jobs while others run or wait to be collected.
class EntityBusiness : public EntityProducer {
public:
    static void Describe(TypeBuilder<EntityBusiness>& type) {
        type.Name("Tolvar.SDK.Entities.EntityBusiness").Base<EntityProducer>();
    }

    bool IsIdle() const override;
    bool DropIsFull() const override { return false; }

protected:
    void ShowCollected(const Shared<PlayerItems::EffectStack>& stack) override;

private:
    Routine<> ShowAtBubbles(Shared<PlayerItems::EffectStack> stack);
};

/// Does its first recipe over and over.
class EntityHouse final : public EntityProducer {
public:
    static void Describe(TypeBuilder<EntityHouse>& type) {
        type.Name("Tolvar.SDK.Entities.EntityHouse").Base<EntityProducer>();
    }

    void OnBuild() override { StartJobSafe(); }

protected:
    void PlayerOnLoaded() override;
    void Deinit() override;

private:
    void StartJobSafe();
    void NoteDropsClaimed() { StartJob(); }
};

}  // namespace Tolvar::SDK
