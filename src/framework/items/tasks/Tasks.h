#pragma once

#include "core/database/Database.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// A task for the player: the items it requires and the rewards it gives.
class QuestInfo : public Counted {
public:
    ItemList Tasks, Rewards;
};

/// TODO(tasks): Placeholder for the record that generates one kind of task; it has no fields yet.
class TaskData final : public DatabaseEntryOf<> {
public:
    static void Describe(TypeBuilder<TaskData>& type) { type.Name("Tolvar.SDK.Quests.TaskData").Base<DatabaseEntry>(); }
};

class TaskDatabase final : public DatabaseOf<TaskDatabase, TaskData> {
public:
    static void Describe(TypeBuilder<TaskDatabase>& type) {
        type.Name("Tolvar.SDK.Quests.TaskDatabase").Base<Database>();
    }
};

/// TODO(tasks): Placeholder for the list of the player's tasks.
class Tasks {
public:
    /// TODO(tasks): Placeholder; always returns null. It should create a task, or return null if none is available.
    static Shared<QuestInfo> AddQuest(const TaskData&) { return nullptr; }
};

}  // namespace Tolvar::SDK
