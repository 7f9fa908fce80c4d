#pragma once

#include "core/database/Database.h"
#include "items/tasks/TaskData.h"

namespace Tolvar::SDK {

/// The database of all task generators.
class TaskDatabase final : public DatabaseOf<TaskDatabase, TaskData> {
public:
    static void Describe(TypeBuilder<TaskDatabase>& type);

    using CategorySettings = TaskCategorySettings;

    /// Returns none if there is no such generator, or no database.
    static Ref<TaskData> GetGenerator(int id) { return Instance() ? Instance()->Get(id) : nullptr; }
    /// Returns the generators whose random or premade tasks can give `item` as a reward.
    std::vector<Ref<TaskData>> GetProducers(const Ref<ItemData>& item) const;

    void OnLoaded() override;
};

}  // namespace Tolvar::SDK
