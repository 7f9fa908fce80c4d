#pragma once

#include <unordered_map>

#include "core/data/Expression.h"
#include "core/runtime/Deadline.h"
#include "entities/components/ComponentController.h"
#include "entities/production/EntityProduction.h"
#include "entities/production/ItemCraftData.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;
class PlayerItems;

/// Production settings shared by all producers in a database folder.
class ComponentJobQueueSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentJobQueueSettings>& type);

    /// The price of an extra queue slot in gems. The variable "i" is 1 for the first slot bought.
    Expression SlotPrice = "i * 10";

    /// Returns the icon of the tool with which the player collects products.
    Ref<Sprite> CollectorImage() const;

private:
    Ref<Sprite> customCollector;
};

/// The component kind for timed production. It also looks up which entities produce or use an item.
class ComponentJobQueue final : public ComponentControllerOf<ComponentJobQueueSettings, ComponentJobQueueData> {
public:
    static void Describe(TypeBuilder<ComponentJobQueue>& type);

    std::string_view NameShort() const override { return "JOB"; }
    std::string_view NameFull() const override { return "Job Queue"; }
    int Updates() const override { return PerSecond; }
    void OnInit() override;

    // Lookups by item id or entity record id. Results are in database order. ------------------------------------------

    /// Returns the first record that produces the item, or null.
    static Ref<EntityData> GetProducer(int itemId);
    static const std::vector<Ref<EntityData>>& GetProducers(int itemId);
    static std::vector<Ref<ItemData>> GetProduced(int entityId);
    /// Returns the records that use the item in a recipe, including hidden recipes.
    static std::vector<Ref<EntityData>> GetUsers(int itemId);

    enum class ProduceableResult { Unknown, Available, Unavailable };
    /// Returns whether the player owns an unbroken producer of `item`, or `Unknown` if no record produces it.
    static ProduceableResult IsProduceable(const Ref<ItemData>& item);

private:
    using Producers = std::unordered_map<int, std::vector<Ref<EntityData>>>;

    static Ref<DatabaseEntry> GetParentEntry(int itemId);
    const Producers& AllProducers();

    Producers producers;  // Built on first use.
};

class ComponentJobQueueData;

/// A job that has begun to run.
struct JobStart {
    ComponentJobQueueData& jobs;
    EntityJob& job;
    /// Whether the job had been waiting in the queue.
    bool inQueue;
};

/// A drop, or a part of it, that has been collected.
struct DropClaim {
    ComponentJobQueueData& jobs;
    EntityDrop& drop;
    /// The number of items collected. The drop's own count may already be lower.
    double amount;
};

/// One entity's production state: its recipes, its job queue and its drops (finished products waiting to be collected).
/// Jobs keep running while the game is closed.
class ComponentJobQueueData final : public ComponentDataOf<ComponentJobQueue, ComponentJobQueueSettings>,
                                    public GamePricing::IHandle {
public:
    static void Describe(TypeBuilder<ComponentJobQueueData>& type);

    // Events. Each global event is raised right after the matching instance event. ------------------------------------

    Event<ComponentJobQueueData&, EntityJob&> OnProduceEnqueue, OnProduceFinish;
    static StaticEvent<ComponentJobQueueData&, EntityJob&> OnGlobalProduceEnqueue, OnGlobalProduceFinish;
    /// Raised when a job becomes the current one. The flag is true if the job is not new: it was waiting in the queue,
    /// or the view is being shown again.
    Event<const JobStart&> OnProduceBegin;
    static StaticEvent<const JobStart&> OnGlobalProduceBegin;
    /// Raised every second while a job is running.
    Event<ComponentJobQueueData&, EntityJob&> OnProduceUpdate;
    /// Raised when the list of drops may have changed.
    Event<ComponentJobQueueData&> OnDropUpdate;
    static StaticEvent<ComponentJobQueueData&> OnGlobalDropUpdate;
    Event<const DropClaim&> OnDropClaimed;
    static StaticEvent<const DropClaim&> OnGlobalDropClaimed;
    /// Raised when the last drop has been collected.
    Event<ComponentJobQueueData&> OnDropsClaimed;
    static StaticEvent<ComponentJobQueueData&> OnGlobalDropsClaimed;
    /// Raised when the number of queue slots has increased.
    Event<> OnQueueUpdate;
    static StaticEvent<ComponentJobQueueData&> OnGlobalQueueUpdate;
    Event<> OnBonusEnd;
    /// A listener can set the flag to false to prevent individual drops from being claimed.
    Event<ComponentJobQueueData&, bool&> OnTryClaim;

    // Recipes. The getters return null if no recipe matches. ----------------------------------------------------------

    /// Ordered by preference. Each entity has its own copy, because upgrades may modify recipes.
    std::vector<Shared<ItemCraftData>> RecipeList;

    Ref<ItemCraftData> GetRecipe(int itemId) const;
    Ref<ItemCraftData> GetRecipe(const Ref<ItemData>& item) const;
    Ref<ItemCraftData> GetRecipeByComponent(int itemId) const;
    bool GotRecipe(int itemId) const { return static_cast<bool>(GetRecipe(itemId)); }

    // Jobs ------------------------------------------------------------------------------------------------------------

    /// Appends a job that starts when the previous one ends. Returns null if the queue is full. Charges nothing.
    Ref<EntityJob> AddJob(int jobDuration, int itemId, double count);
    Ref<EntityJob> AddJob(const ItemCraftData& recipe);
    /// Appends a job using the recipe for `item`.
    Ref<EntityJob> AddJob(const Ref<ItemData>& item);
    Ref<EntityJob> AddJob(const Ref<ItemData>& item, int count);
    /// Appends a pure timer job, for example for construction. It produces nothing and raises no enqueue event.
    Ref<EntityJob> AddJob(int jobDuration);

    const std::vector<Shared<EntityJob>>& GetJobs() const { return jobs; }
    Ref<EntityJob> GetCurrentJob() const;
    bool GotJob() const { return !jobs.empty(); }
    bool IsFull() const { return std::cmp_greater(jobs.size(), queueSlots); }
    void ClearJobs() { jobs.clear(); }

    // Finished products -----------------------------------------------------------------------------------------------

    std::vector<Shared<EntityDrop>> GetDrop() const { return drop; }
    bool GotDrop() const { return !drop.empty(); }
    void SetDrop(std::vector<Shared<EntityDrop>> newDrop);
    void ClearDrop();

    struct Claim {
        bool one = false;        // Claim a single unit only.
        bool byType = false;     // Claim all drops of the same item.
        bool putOnStore = true;  // If false, the player receives only the experience.
        ProcessMethod method = ProcessMethod::Reject;
    };
    /// Gives the drop and its experience to the player. If the storage is full, the player is offered an upgrade.
    bool ClaimDrop(EntityDrop& claimed, Claim claim);
    /// Claims the first drop.
    bool ClaimDrop(bool one = false, ProcessMethod method = ProcessMethod::Reject);
    bool IsClaimAllowed();
    using Factors = std::unordered_map<Ref<ItemData>, float>;
    /// Claims all drops. With `onlyAll`, claims nothing unless everything fits in storage. `dropCountKoefs` multiplies
    /// the amount received of each item.
    bool ClaimDropAll(bool onlyAll = true, const Factors& dropCountKoefs = {},
                      ProcessMethod method = ProcessMethod::Reject);

    /// True during the period after a job in which a bonus drop is available.
    bool BonusActive = false;

    // Speed-ups and slot purchases ------------------------------------------------------------------------------------

    /// Finishes the current job for gems. If the player lacks them, opens the bank and returns false.
    bool SpeedUp();
    /// Finishes the current job free of charge.
    void DoCurrentJob();
    /// Moves all jobs' end times earlier by `seconds`, limited to the remaining time of the current job.
    bool SpeedUpSeconds(int seconds);

    /// The number of jobs that can wait behind the current one.
    int GetQueueSlots() const { return queueSlots; }
    int GetQueueSlotsMax() const { return queueSlotsMax; }
    /// Returns the price in gems, or -1 unless `slotNumber` is the next slot for sale.
    int SlotPrice(int slotNumber) const;
    /// Starts the purchase of a slot, which is added once payment succeeds. Returns false if none is for sale.
    bool SlotPurchase(bool isFree = false);
    void AddSlot();
    /// Raises the slot count to `count`; never lowers it.
    void SetSlotCount(int count);

    int Timer() const override;
    Ref<DatabaseEntry> Entry() const override;

    void OnInit() override;
    void UpdateSecond(double) override;
    void OnViewEnable(SceneObject& shown) override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    Ref<EntityJob> MakeJob(int jobDuration, int itemId, double count);
    /// Like `GetRecipe`, but logs an error if there is no recipe.
    Ref<ItemCraftData> FindRecipe(const Ref<ItemData>& item) const;
    void NoteBegin(EntityJob& job, bool inQueue);
    void FinishJob();
    void EndBonus();

    bool ClaimOne(Shared<EntityDrop> claimed, const Claim& claim);
    bool Give(const ItemData& item, double count, ProcessMethod method);
    void GiveExperience(const ItemData& item, double count);
    void NoteDropUpdate();
    void NoteDropClaimed(EntityDrop& claimed, double amount);
    void NoteDropsClaimed();
    PlayerItems& Items() const;

    // Read from the data file.
    bool useBonusTime = false;
    int bonusDuration = 0;
    ItemLight bonus;
    int queueSlotsBasic = 0;
    int queueSlotsMax = 0;  // If 0, only the newest product is kept.

    std::vector<Shared<EntityJob>> jobs;  // The first element is the current job.
    std::vector<Shared<EntityDrop>> drop;
    int queueSlots = 0;
    Deadline bonusTime;  // the end of the bonus
};

/// Finds the recipe for an item in a queue, a record or an entity. Returns null if there is none.
class ExComponentJobQueue {
public:
    static Ref<ItemCraftData> GetRecipe(const Ref<ComponentJobQueueData>& jobs, const Ref<ItemData>& item);
    static Ref<ItemCraftData> GetRecipe(const Ref<EntityData>& record, const Ref<ItemData>& item);
    static Ref<ItemCraftData> GetRecipe(const Ref<EntityBase>& entity, const Ref<ItemData>& item);
};

}  // namespace Tolvar::SDK
