#pragma once

#include <unordered_map>

#include "core/data/Expression.h"
#include "entities/components/ComponentController.h"
#include "entities/production/EntityProduction.h"
#include "entities/production/ItemCraftData.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

class ComponentJobQueueData;
class PlayerItems;

/// What all producers of a folder share.
class ComponentJobQueueSettings final : public ComponentSettings {
public:
    static void Describe(TypeBuilder<ComponentJobQueueSettings>& type);

    /// In gems, of one slot more; "i" is 1 for the first that is bought.
    Expression SlotPrice = "i * 10";

    /// What the player collects with.
    Ref<Sprite> CollectorImage() const;

private:
    Ref<Sprite> customCollector;
};

/// Production over time, and the catalogue of who makes what.
class ComponentJobQueue final : public ComponentControllerOf<ComponentJobQueueSettings, ComponentJobQueueData> {
public:
    static void Describe(TypeBuilder<ComponentJobQueue>& type);

    std::string_view NameShort() const override { return "JOB"; }
    std::string_view NameFull() const override { return "Job Queue"; }
    int Updates() const override { return PerSecond; }
    void OnInit() override;

    // By the ids of items and of records of entities; in the order of the database ------------------------------------

    /// The first that makes it; none when nothing does.
    static Ref<EntityData> GetProducer(int itemId);
    static const std::vector<Ref<EntityData>>& GetProducers(int itemId);
    static std::vector<Ref<ItemData>> GetProduced(int entityId);
    /// Also those that only have a hidden recipe for it.
    static std::vector<Ref<EntityData>> GetUsers(int itemId);

    enum class ProduceableResult { Unknown, Available, Unavailable };
    /// Whether the player has something that makes it, and that isn't broken. Unknown when nothing makes it.
    static ProduceableResult IsProduceable(const Ref<ItemData>& item);

private:
    using Producers = std::unordered_map<int, std::vector<Ref<EntityData>>>;

    static Ref<DatabaseEntry> GetParentEntry(int itemId);
    const Producers& AllProducers();

    Producers producers;  // made when first asked for
};

/// The production of one entity: its recipes, its jobs one after the other, and what waits to be collected. Time counts
/// also while the game is closed.
class ComponentJobQueueData final : public ComponentDataOf<ComponentJobQueue, ComponentJobQueueSettings>,
                                    public GamePricing::IHandle {
public:
    static void Describe(TypeBuilder<ComponentJobQueueData>& type);

    // Events; those of all producers come right after those of this one -----------------------------------------------

    Event<ComponentJobQueueData&, EntityJob&> OnProduceEnqueue, OnProduceFinish;
    static StaticEvent<ComponentJobQueueData&, EntityJob&> OnGlobalProduceEnqueue, OnGlobalProduceFinish;
    /// A job is the current one now. The flag tells that it was before: it waited in the queue, or is shown again.
    Event<ComponentJobQueueData&, EntityJob&, bool> OnProduceBegin;
    static StaticEvent<ComponentJobQueueData&, EntityJob&, bool> OnGlobalProduceBegin;
    /// Each second of the current job.
    Event<ComponentJobQueueData&, EntityJob&> OnProduceUpdate;
    /// What waits may have changed.
    Event<ComponentJobQueueData&> OnDropUpdate;
    static StaticEvent<ComponentJobQueueData&> OnGlobalDropUpdate;
    Event<ComponentJobQueueData&, EntityDrop&> OnDropClaimed;
    static StaticEvent<ComponentJobQueueData&, EntityDrop&> OnGlobalDropClaimed;
    /// Nothing is left.
    Event<ComponentJobQueueData&> OnDropsClaimed;
    static StaticEvent<ComponentJobQueueData&> OnGlobalDropsClaimed;
    /// There are more slots.
    Event<> OnQueueUpdate;
    static StaticEvent<ComponentJobQueueData&> OnGlobalQueueUpdate;
    Event<> OnBonusEnd;
    /// May clear the flag: single drops are not to be claimed now.
    Event<ComponentJobQueueData&, bool&> OnTryClaim;

    // Recipes; none when there is none for the item -------------------------------------------------------------------

    /// The best first. This entity's own: upgrades may change them.
    std::vector<Shared<ItemCraftData>> RecipeList;

    Ref<ItemCraftData> GetRecipe(int itemId) const;
    Ref<ItemCraftData> GetRecipe(const Ref<ItemData>& item) const;
    Ref<ItemCraftData> GetRecipeByComponent(int itemId) const;
    bool GotRecipe(int itemId) const { return static_cast<bool>(GetRecipe(itemId)); }

    // Jobs ------------------------------------------------------------------------------------------------------------

    /// One begins when the last one ends. None when the queue is full. Nothing is paid here.
    Ref<EntityJob> AddJob(int jobDuration, int itemId, double count);
    Ref<EntityJob> AddJob(const ItemCraftData& recipe);
    /// By its recipe.
    Ref<EntityJob> AddJob(const Ref<ItemData>& item);
    Ref<EntityJob> AddJob(const Ref<ItemData>& item, int count);
    /// Makes nothing and isn't told as enqueued: for the time that a building takes.
    Ref<EntityJob> AddJob(int jobDuration);

    const std::vector<Shared<EntityJob>>& GetJobs() const { return jobs; }
    Ref<EntityJob> GetCurrentJob() const;
    bool GotJob() const { return !jobs.empty(); }
    bool IsFull() const { return std::cmp_greater(jobs.size(), queueSlots); }
    void ClearJobs() { jobs.clear(); }

    // What is done ----------------------------------------------------------------------------------------------------

    std::vector<Shared<EntityDrop>> GetDrop() const { return drop; }
    bool GotDrop() const { return !drop.empty(); }
    void SetDrop(std::vector<Shared<EntityDrop>> newDrop);
    void ClearDrop();

    struct Claim {
        bool one = false;        // a single piece
        bool byType = false;     // all drops of the same item
        bool putOnStore = true;  // or only the experience
        ProcessMethod method = ProcessMethod::Reject;
    };
    /// Gives it to the player, with experience. When there is no room, the storage asks to be made larger.
    bool ClaimDrop(EntityDrop& claimed, Claim claim);
    /// The first one.
    bool ClaimDrop(bool one = false, ProcessMethod method = ProcessMethod::Reject);
    bool IsClaimAllowed();
    using Factors = std::unordered_map<Ref<ItemData>, float>;
    /// With `onlyAll`, nothing unless there is room for everything. The factors change how many the player gets.
    bool ClaimDropAll(bool onlyAll = true, const Factors& dropCountKoefs = {},
                      ProcessMethod method = ProcessMethod::Reject);

    /// For a while after each job there is something extra.
    bool BonusActive = false;

    // For gems --------------------------------------------------------------------------------------------------------

    /// Ends the current job; false when the player can't pay.
    bool SpeedUp();
    /// The same for nothing.
    void DoCurrentJob();
    /// All jobs end earlier, by what is left of the current one at most.
    bool SpeedUpSeconds(int seconds);

    /// So many jobs wait behind the current one.
    int GetQueueSlots() const { return queueSlots; }
    int GetQueueSlotsMax() const { return queueSlotsMax; }
    /// -1 for all but the next one.
    int SlotPrice(int slotNumber) const;
    /// False when there is none to buy. It comes when it is paid.
    bool SlotPurchase(bool isFree = false);
    void AddSlot();
    /// Never lowers it.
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
    /// An error in the log when there is none.
    Ref<ItemCraftData> FindRecipe(const Ref<ItemData>& item) const;
    void NoteBegin(EntityJob& job, bool inQueue);
    void FinishJob();
    void EndBonus();

    bool ClaimOne(Shared<EntityDrop> claimed, const Claim& claim);
    bool Give(const ItemData& item, double count, ProcessMethod method);
    void GiveExperience(const ItemData& item, double count);
    void NoteDropUpdate();
    void NoteDropClaimed(EntityDrop& claimed);
    void NoteDropsClaimed();
    PlayerItems& Items() const;

    // Set by designers.
    bool useBonusTime = false;
    int bonusDuration = 0;
    ItemLight bonus;
    int queueSlotsBasic = 0;
    int queueSlotsMax = 0;  // with 0, only the newest product is kept

    std::vector<Shared<EntityJob>> jobs;  // the current one first
    std::vector<Shared<EntityDrop>> drop;
    int queueSlots = 0;
    int64_t bonusTime = 0;  // when the bonus ends
};

/// Recipes for an item wherever they are; none when there is none.
class ExComponentJobQueue {
public:
    static Ref<ItemCraftData> GetRecipe(const Ref<ComponentJobQueueData>& jobs, const Ref<ItemData>& item);
    static Ref<ItemCraftData> GetRecipe(const Ref<EntityData>& record, const Ref<ItemData>& item);
    static Ref<ItemCraftData> GetRecipe(const Ref<EntityBase>& entity, const Ref<ItemData>& item);
};

}  // namespace Tolvar::SDK
