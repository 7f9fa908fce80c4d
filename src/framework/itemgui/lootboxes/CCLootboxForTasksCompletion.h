#pragma once

#include "engine/events/Subscriptions.h"
#include "entities/components/CustomComponent.h"
#include "itemgui/lootboxes/LootboxData.h"
#include "items/inventory/DisplayType.h"

namespace Tolvar::SDK {

class QuestInfo;

/// Counts the tasks that the player completes at an entity, such as an order board, and opens a lootbox for every few.
class CCLootboxForTasksCompletion final : public CustomComponent {
public:
    static void Describe(TypeBuilder<CCLootboxForTasksCompletion>& type);

    struct LootboxTask {
        static void Describe(TypeBuilder<LootboxTask>& type);

        int TaskId = -1;  // the id of a task generator; -1 counts the tasks that no other entry does
        int LootboxId = -1;
        uint8_t TasksToOpen = 5;
    };

    struct LootboxTaskCounter : LootboxTask {
        uint8_t TasksCurrent = 0;

        bool IsReady() const { return TasksCurrent >= TasksToOpen; }
    };

    /// Returns one counter for each entry of the settings, in their order.
    std::vector<LootboxTaskCounter>& Counters() const;
    /// Opens the lootbox of the counter for a task generator, if that counter is ready.
    bool TryOpen(int taskId);
    /// Adds one task. The count stops at 255.
    static void IncrementCounter(LootboxTaskCounter& counter);
    /// Subtracts the tasks that one lootbox takes.
    static void DecrementCounter(LootboxTaskCounter& counter);

    void Init(EntityBase& entity) override;
    void DeInit() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    LootboxTaskCounter* FindExact(int taskId) const;
    LootboxTaskCounter* FindCounter(int taskId) const;
    void CountTask(const QuestInfo& task);

    std::vector<LootboxTask> settings;
    bool autoOpening = true;
    LootboxLevel level = LootboxLevel::Normal;
    ProcessMethod addMethod = ProcessMethod::NoCheck;
    bool openInQueue = false;
    std::string characterTag;

    mutable std::vector<LootboxTaskCounter> counters;  // built on first use
    Subscriptions subscriptions;
};

}  // namespace Tolvar::SDK
