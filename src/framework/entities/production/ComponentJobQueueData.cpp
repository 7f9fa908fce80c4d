/*
 * Runs a queue of timed jobs whose products wait in `drop` until they are claimed. The `AddJob`
 * overloads all reach `MakeJob`, which appends a job that ends after the one before it, so the
 * front job is the one in work. `UpdateSecond` passes ended jobs through `FinishJob`, which moves
 * the product from `jobs` to `drop`, raises the finish events and announces the next job. Jobs
 * store ending times rather than a running count, so they progress even while no updates run.
 */
#include <algorithm>

#include "core/data/JSONHelper.h"
#include "engine/log/Log.h"
#include "entities/base/EntityBase.h"
#include "entities/production/ComponentJobQueue.h"

namespace Tolvar::SDK {

// Constant initialization completes before any dynamic initializer runs, so static objects in
// other files can already subscribe to these events.
constinit StaticEvent<ComponentJobQueueData&, EntityJob&> ComponentJobQueueData::OnGlobalProduceEnqueue,
    ComponentJobQueueData::OnGlobalProduceFinish;
constinit StaticEvent<const JobStart&> ComponentJobQueueData::OnGlobalProduceBegin;

void ComponentJobQueueData::Describe(TypeBuilder<ComponentJobQueueData>& type) {
    // The data key "bonusTime" fills `bonusDuration`. The member `bonusTime` is the running
    // deadline that `FinishJob` derives from it.
    type.Name("Tolvar.SDK.Entities.ComponentJobQueueData")
        .Base<ComponentData>()
        .Field("recipeList", &ComponentJobQueueData::RecipeList)
        .Field("useBonusTime", &ComponentJobQueueData::useBonusTime)
        .Field("bonusTime", &ComponentJobQueueData::bonusDuration)
        .Field("bonus", &ComponentJobQueueData::bonus)
        .Field("queueSlotsBasic", &ComponentJobQueueData::queueSlotsBasic)
        .Field("queueSlotsMax", &ComponentJobQueueData::queueSlotsMax);
}

void ComponentJobQueueData::OnInit() { queueSlots = std::min(queueSlotsBasic, queueSlotsMax); }

// Recipes -------------------------------------------------------------------------------------------------------------

Ref<ItemCraftData> ComponentJobQueueData::GetRecipe(int itemId) const { return GetRecipe(Item::Get(itemId)); }

Ref<ItemCraftData> ComponentJobQueueData::GetRecipe(const Ref<ItemData>& item) const {
    if (!item) return nullptr;
    const auto found = std::ranges::find(RecipeList, item, [](const auto& recipe) { return recipe->Item.data; });
    return found != RecipeList.end() ? found->Get() : nullptr;
}

// Compares just the first component of each recipe, and the first match in list order wins. A
// recipe without components is skipped.
Ref<ItemCraftData> ComponentJobQueueData::GetRecipeByComponent(int itemId) const {
    const auto found = std::ranges::find_if(RecipeList, [itemId](const Shared<ItemCraftData>& recipe) {
        return !recipe->Components.empty() && recipe->Components.front().ID() == itemId;
    });
    return found != RecipeList.end() ? found->Get() : nullptr;
}

// Adding jobs ---------------------------------------------------------------------------------------------------------

Ref<EntityJob> ComponentJobQueueData::MakeJob(int jobDuration, int itemId, double count) {
    if (IsFull()) {
        Log::Info("Jobs queue for {} is full!", Entity()->ToString());
        return nullptr;
    }
    // Chains the job to the end of the last one. With lengths 60 and 30 added to an empty queue,
    // the jobs end 60 and 90 seconds from now.
    const Deadline end = jobs.empty() ? Deadline::In(jobDuration) : jobs.back()->endingTime + jobDuration;
    const auto job = jobs.emplace_back(MakeShared<EntityJob>(itemId, count, end, jobDuration));
    Entity()->StateChange(EntityState::PRODUCE);
    return job;
}

Ref<EntityJob> ComponentJobQueueData::AddJob(int jobDuration, int itemId, double count) {
    const Ref<EntityJob> job = MakeJob(jobDuration, itemId, count);
    if (!job) return nullptr;
    OnProduceEnqueue.Raise(*this, *job);
    OnGlobalProduceEnqueue.Raise(*this, *job);
    // The job begins now only if it is at the front. This is tested after the enqueue events,
    // because their listeners may have changed the queue.
    if (GetCurrentJob() == job) NoteBegin(*job, false);
    return job;
}

Ref<EntityJob> ComponentJobQueueData::AddJob(const ItemCraftData& recipe) {
    return AddJob(recipe.Time, recipe.Item.ID(), recipe.Item.count);
}

Ref<EntityJob> ComponentJobQueueData::AddJob(const Ref<ItemData>& item) {
    const Ref<ItemCraftData> recipe = FindRecipe(item);
    return recipe ? AddJob(*recipe) : nullptr;
}

Ref<EntityJob> ComponentJobQueueData::AddJob(const Ref<ItemData>& item, int count) {
    const Ref<ItemCraftData> recipe = FindRecipe(item);
    return recipe ? AddJob(recipe->Time, item->ID(), count) : nullptr;
}

Ref<EntityJob> ComponentJobQueueData::AddJob(int jobDuration) {
    // A job without an item only measures time. It raises no enqueue events, and `FinishJob`
    // stores a product only for ids from 0 up.
    const Ref<EntityJob> job = MakeJob(jobDuration, Item::NoID, 0);
    if (job && GetCurrentJob() == job) NoteBegin(*job, false);
    return job;
}

Ref<ItemCraftData> ComponentJobQueueData::FindRecipe(const Ref<ItemData>& item) const {
    const Ref<ItemCraftData> recipe = GetRecipe(item);
    if (!recipe) {
        Log::Error("Failed to add task: receipe for item \"{}\" not found for entity {}", item ? item->Name() : "null",
                   Data()->Name());
    }
    return recipe;
}

Ref<EntityJob> ComponentJobQueueData::GetCurrentJob() const { return jobs.empty() ? nullptr : jobs.front().Get(); }

// `inQueue` is false for a job that begins as it is added, and true for one that moved up after
// another finished or is announced again to a new view.
void ComponentJobQueueData::NoteBegin(EntityJob& job, bool inQueue) {
    OnProduceBegin.Raise({*this, job, inQueue});
    OnGlobalProduceBegin.Raise({*this, job, inQueue});
}

// Updates -------------------------------------------------------------------------------------------------------------

// Finishes every job that has ended since the last update, which may have been days ago.
void ComponentJobQueueData::UpdateSecond(double) {
    // Must come before the jobs are finished, because `FinishJob` restarts `bonusTime` and the
    // expired bonus would then live on.
    if (BonusActive && bonusTime.IsOver()) EndBonus();
    // Leaving here keeps an idle entity from having its state reset on each update; the reset
    // below belongs to the update that emptied the queue.
    if (jobs.empty()) return;
    while (!jobs.empty() && jobs.front()->IsDone()) FinishJob();
    if (!jobs.empty()) {
        // The temporary `Shared` keeps the job alive during the event, even if a listener removes
        // it from the queue.
        OnProduceUpdate.Raise(*this, *Shared(jobs.front()));
    } else if (Entity()) {
        Entity()->StateReset();
    }
}

void ComponentJobQueueData::FinishJob() {
    // Holds the job beyond its removal from the queue, since the events below still pass it on.
    const Shared<EntityJob> job = jobs.front();
    jobs.erase(jobs.begin());
    if (job->id >= 0) {
        // With a maximum of 0 slots, drops don't pile up: a new product replaces whatever was left
        // unclaimed.
        if (queueSlotsMax == 0) drop.clear();
        drop.push_back(MakeShared<EntityDrop>(job->id, job->Count));
    }
    if (useBonusTime) {
        BonusActive = true;
        bonusTime = Deadline::In(bonusDuration);
        if (bonus.data) drop.emplace_back(MakeShared<EntityDrop>(bonus.ID(), bonus.count))->isBonus = true;
    }
    // Taken before the events. If the queue is empty here and a listener adds a job, `AddJob`
    // announces that job itself, and a null `next` prevents a second announcement.
    const Ref<EntityJob> next = GetCurrentJob();
    OnProduceFinish.Raise(*this, *job);
    OnGlobalProduceFinish.Raise(*this, *job);
    NoteDropUpdate();
    if (next && next == GetCurrentJob()) NoteBegin(*next, true);
}

void ComponentJobQueueData::EndBonus() {
    BonusActive = false;
    const auto extra = std::ranges::find_if(drop, [](const auto& each) { return each->isBonus; });
    // A bonus that is the sole remaining drop is kept; otherwise the first bonus in the list
    // expires.
    if (drop.size() > 1 && extra != drop.end()) drop.erase(extra);
    OnBonusEnd.Raise();
}

void ComponentJobQueueData::OnViewEnable(SceneObject& shown) {
    ComponentData::OnViewEnable(shown);
    // A view created in the middle of a job has missed its beginning, so it is announced again.
    if (GotJob()) NoteBegin(*GetCurrentJob(), true);
}

// Saving --------------------------------------------------------------------------------------------------------------

Shared<JsonObject> ComponentJobQueueData::Serialize() const {
    const auto saved = MakeShared<JsonObject>();
    if (!jobs.empty()) saved->Set("jb", JSONHelper::Serialize(jobs));
    if (!drop.empty()) saved->Set("dr", JSONHelper::Serialize(drop));
    // A missing "s" stands for the basic slot count, so just purchased slots are written. With
    // nothing to write, the result is null.
    if (queueSlots > queueSlotsBasic) saved->Set("s", queueSlots);
    return saved->Count() > 0 ? saved : nullptr;
}

void ComponentJobQueueData::Deserialize(const Shared<JsonObject>& saved) {
    jobs = JSONHelper::Deserialize<EntityJob>(saved, "jb");
    // A damaged save can't make a job take longer than its length.
    Deadline latest = Deadline::In(0);
    for (const Shared<EntityJob>& job : jobs) {
        // `latest` is now plus the lengths so far: for lengths 60 and 30 the limits are 60 and 90
        // seconds from now. Earlier ending times are kept, which preserves progress made since
        // saving. A negative length counts as 0, so it can't pull later limits forward.
        latest += std::max(job->Length, 0);
        job->endingTime = std::min(job->endingTime, latest);
    }
    if (const auto drops = JSONHelper::FindList(saved, "dr")) drop = JSONHelper::Deserialize<EntityDrop>(drops);
    const int slots = JSONHelper::Get(saved, "s", queueSlotsBasic);
    // With 2 basic slots and a maximum of 5, a saved 1 becomes 2, 4 stays and 9 becomes 5.
    queueSlots = slots < queueSlotsBasic ? queueSlotsBasic : std::min(slots, queueSlotsMax);
}

}  // namespace Tolvar::SDK
