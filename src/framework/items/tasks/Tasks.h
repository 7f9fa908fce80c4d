#pragma once

#include "core/database/Database.h"
#include "items/stacks/Item.h"

namespace Tolvar::SDK {

/// A wish that the player may fulfil: what it takes, and what there is for it.
class QuestInfo : public Counted {
public:
    ItemList Tasks, Rewards;
};

/// Makes wishes of one sort.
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

/// The wishes that the player knows of. So far there are none.
class Tasks {
public:
    /// A new one; none when there is none to give.
    static Shared<QuestInfo> AddQuest(const TaskData&) { return nullptr; }
};

}  // namespace Tolvar::SDK
