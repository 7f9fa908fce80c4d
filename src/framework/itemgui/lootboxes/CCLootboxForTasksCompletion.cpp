/*
 * Counts completed tasks per task generator and trades them for lootboxes. Init subscribes to the
 * completion event that the entity offers, CountTask raises the matching counter, and TryOpen
 * subtracts the cost of a box only once it has opened. Counters are built from the settings on
 * first use. Saves hold just the generator id and the count, so the cost and the lootbox are taken
 * from the settings after loading.
 */
#include "itemgui/lootboxes/CCLootboxForTasksCompletion.h"

#include <algorithm>

#include "core/data/JSONHelper.h"
#include "entities/base/EntityBase.h"
#include "entities/base/EntityData.h"
#include "itemgui/lootboxes/LootboxController.h"
#include "items/tasks/ITaskUser.h"
#include "items/tasks/QuestInfo.h"

namespace Tolvar::SDK {

void CCLootboxForTasksCompletion::LootboxTask::Describe(TypeBuilder<LootboxTask>& type) {
    type.Field("taskId", &LootboxTask::TaskId)
        .Field("lootboxId", &LootboxTask::LootboxId)
        .Field("tasksToOpen", &LootboxTask::TasksToOpen);
}

void CCLootboxForTasksCompletion::Describe(TypeBuilder<CCLootboxForTasksCompletion>& type) {
    type.Name("CCLootboxForTasksCompletion")
        .Base<CustomComponent>()
        .Field("settings", &CCLootboxForTasksCompletion::settings)
        .Field("autoOpening", &CCLootboxForTasksCompletion::autoOpening)
        .Field("level", &CCLootboxForTasksCompletion::level)
        .Field("addMethod", &CCLootboxForTasksCompletion::addMethod)
        .Field("openInQueue", &CCLootboxForTasksCompletion::openInQueue)
        .Field("characterTag", &CCLootboxForTasksCompletion::characterTag);
}

void CCLootboxForTasksCompletion::Init(EntityBase& entity) {
    CustomComponent::Init(entity);
    // Without this, a repeated Init would count each task twice.
    subscriptions.Clear();
    // An entity with both interfaces is subscribed through the first alone, so one completion
    // can't count twice.
    if (auto* user = dynamic_cast<ITaskUserEx*>(&entity)) {
        subscriptions.Add(user->OnTakeReward, this, [this](ITaskUserEx&, QuestInfo& task) { CountTask(task); });
    } else if (auto* requests = dynamic_cast<IOnRequestCompleteController*>(&entity)) {
        subscriptions.Add(requests->OnRequestComplete, this, [this](Tracked&, QuestInfo& task) { CountTask(task); });
    }
}

void CCLootboxForTasksCompletion::DeInit() {
    subscriptions.Clear();
    // Only the counts are reset. The list itself stays, since it mirrors the settings.
    for (LootboxTaskCounter& counter : counters) counter.TasksCurrent = 0;
    CustomComponent::DeInit();
}

std::vector<CCLootboxForTasksCompletion::LootboxTaskCounter>& CCLootboxForTasksCompletion::Counters() const {
    // No method here resizes the list once it is filled, so the pointers that FindExact returns
    // stay valid.
    if (counters.empty()) {
        for (const LootboxTask& task : settings) counters.push_back({task});
    }
    return counters;
}

CCLootboxForTasksCompletion::LootboxTaskCounter* CCLootboxForTasksCompletion::FindExact(int taskId) const {
    const auto found = std::ranges::find(Counters(), taskId, &LootboxTask::TaskId);
    return found != counters.end() ? &*found : nullptr;
}

CCLootboxForTasksCompletion::LootboxTaskCounter* CCLootboxForTasksCompletion::FindCounter(int taskId) const {
    LootboxTaskCounter* exact = FindExact(taskId);
    // With entries for 7 and -1, a task of generator 7 raises the first counter and a task of
    // generator 9 the second. Without a -1 entry, the task of generator 9 isn't counted.
    return exact != nullptr ? exact : FindExact(-1);
}

void CCLootboxForTasksCompletion::CountTask(const QuestInfo& task) {
    LootboxTaskCounter* counter = FindCounter(task.OwnerID);
    if (counter == nullptr) return;
    IncrementCounter(*counter);
    // If the box can't be opened, the count stays and the next completed task tries again.
    if (autoOpening) TryOpen(task.OwnerID);
}

bool CCLootboxForTasksCompletion::TryOpen(int taskId) {
    LootboxTaskCounter* counter = FindCounter(taskId);
    if (counter == nullptr || !counter->IsReady()) return false;
    const bool isOpened = LootboxController::TryOpen(counter->LootboxId, {.level = level,
                                                                          .characterTag = characterTag,
                                                                          .ownerId = Owner()->EntityData().ID(),
                                                                          .addMethod = addMethod,
                                                                          .inQueue = openInQueue});
    // Progress is spent only on success, so a reward that doesn't fit costs the player nothing.
    if (isOpened) DecrementCounter(*counter);
    return isOpened;
}

void CCLootboxForTasksCompletion::IncrementCounter(LootboxTaskCounter& counter) {
    // One more step from 255 would wrap the byte to 0 and lose the progress.
    if (counter.TasksCurrent < UINT8_MAX) ++counter.TasksCurrent;
}

void CCLootboxForTasksCompletion::DecrementCounter(LootboxTaskCounter& counter) {
    // The subtraction is done in int, so it can go below zero before it is clamped. With a cost of
    // 5, a count of 7 leaves 2 and a count of 3 leaves 0.
    counter.TasksCurrent = static_cast<uint8_t>(std::max(counter.TasksCurrent - counter.TasksToOpen, 0));
}

Shared<JsonObject> CCLootboxForTasksCompletion::Serialize() const {
    const auto list = MakeShared<JsonArray>();
    for (const LootboxTaskCounter& counter : Counters()) {
        const auto entry = MakeShared<JsonObject>();
        entry->Set("tid", counter.TaskId);
        entry->Set("tc", static_cast<int>(counter.TasksCurrent));
        list->push_back(entry);
    }
    const auto saved = MakeShared<JsonObject>();
    saved->Set("cd", list);
    return saved;
}

void CCLootboxForTasksCompletion::Deserialize(const Shared<JsonObject>& saved) {
    // Must differ from -1, or an entry with an unreadable id would be loaded into the catch-all
    // counter.
    constexpr int NoTask = -2;
    for (const Value& element : *JSONHelper::GetList(saved, "cd")) {
        const Shared<JsonObject> entry = JSONHelper::GetRecord(element);
        if (!entry) continue;
        const Value& id = entry->Get("tid");
        // Uses the exact match on purpose: progress of a generator that has left the settings is
        // dropped and not moved to the catch-all counter.
        LootboxTaskCounter* counter = FindExact(id.IsNone() ? NoTask : id.TryTo<int>().value_or(NoTask));
        if (counter == nullptr) continue;
        // Clamping comes before the cast, which would turn a saved 300 into 44. Here it becomes
        // 255, and a missing count becomes 0.
        counter->TasksCurrent =
            static_cast<uint8_t>(std::clamp(entry->Get("tc").TryTo<int>().value_or(0), 0, UINT8_MAX));
    }
}

}  // namespace Tolvar::SDK
