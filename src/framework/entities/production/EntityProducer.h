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

/// An entity that turns ingredients into products, such as a mill or a bakery.
class EntityProducer : public EntityBase {
public:
    static void Describe(TypeBuilder<EntityProducer>& type);

    enum class ExtraDropMode { Item, Task };

    // Events of all producers -----------------------------------------------------------------------------------------

    /// Raised before collecting. If there are listeners, at least one must return true to allow it.
    static StaticEvent<bool(EntityProducer&)> OnTryCollect;
    /// `OnReady` and `OnIdle` are also raised when the producer's view is shown again.
    static StaticEvent<EntityProducer&> OnReady, OnCollect, OnIdle, OnStart, OnBonusEnd;

    /// Raised when this producer is given a job.
    Event<> OnStartJob;

    const Ref<ComponentJobQueueData>& Jobs() const { return jobs; }
    const Ref<ComponentMapObjectData>& Map() const { return map; }
    const Ref<ComponentRepairableData>& RepairableData() const { return repairableData; }

    // Starting jobs ---------------------------------------------------------------------------------------------------

    /// Whether the recipe can start without buying missing ingredients.
    virtual bool CanStart(const Ref<ItemCraftData>& recipe) const;
    /// Consumes the ingredients and queues the job. If some are missing, offers to buy them and returns false; the job
    /// still starts later if the player accepts.
    bool StartJob(const Ref<ItemCraftData>& recipe, bool ignoreComponents = false);
    bool StartJob(const Ref<ItemData>& item);
    /// Starts the first recipe if possible.
    bool StartJob();

    // State -----------------------------------------------------------------------------------------------------------

    bool IsWorking() const;
    /// Whether a product is waiting to be collected.
    bool IsReady() const;
    /// Whether the producer can accept a job.
    virtual bool IsIdle() const;
    /// Whether products must be collected before another job can start.
    virtual bool DropIsFull() const;
    std::vector<Shared<EntityDrop>> GetDrop() const;
    /// Whether a tap collects the products instead of opening a panel.
    virtual bool IsCollectedByTap() const { return IsReady(); }

    // Collecting ------------------------------------------------------------------------------------------------------

    /// Collects `drop` and all other drops of the same item, or everything if `drop` is null. With `one`, collects a
    /// single unit.
    virtual bool TryCollect(const Ref<EntityDrop>& drop = {}, bool one = false);

protected:
    void Init() override;
    void OnViewEnable() override;
    /// Looks up the job queue once the profile has loaded. Overrides must call the base.
    virtual void PlayerOnLoaded();
    /// Takes the ingredients from the inventory. Returns false if any are missing.
    virtual bool RemoveComponents(const ItemCraftData& recipe);
    /// Plays the animation of the collected items flying to their counters.
    virtual void ShowCollected(const Shared<PlayerItems::EffectStack>& stack);

private:
    void NotePlayerLoaded();
    void NoteBegin() { OnStart.Raise(*this); }
    void NoteFinish() { OnReady.Raise(*this); }
    void NoteBonusEnd() { OnBonusEnd.Raise(*this); }
    void UpdateFocusOnTap();
    void AddJob(int recipeTime, const ItemLight& product);
    void AddExtraDrop();

    Ref<ComponentJobQueueData> jobs;
    Ref<ComponentMapObjectData> map;
    Ref<ComponentRepairableData> repairableData;

    // Read from the data file.
    ExtraDropMode mode = ExtraDropMode::Task;
    int extraDropData = -1;  // An item id or a task id, depending on `mode`.
    float extraDropChance = 1;
};

/// A producer that accepts new jobs while others are running or waiting to be collected.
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

/// A producer that repeats its first recipe automatically.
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
