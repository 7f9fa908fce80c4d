#pragma once

#include "items/tasks/Tasks.h"
#include "items/TestInventory.h"

namespace Tolvar::SDK {

/// A TestInventory with a task database. `records` is the JSON of the database's records.
class TestTasks : public TestInventory {
public:
    explicit TestTasks(const std::string& records) {
        AddDatabase("tasks", R"({"type": "TaskDatabase", "records": )" + records + "}");
    }

    static Tasks& Store() { return *Tasks::Current(); }
    static Ref<TaskData> Generator(std::string_view name) { return TaskDatabase::Instance()->Get(name); }
    /// Sets the level and lets the generators' cached parses expire.
    void SetLevel(int level) {
        Get().SetLevel(level);
        PassTime(4);
        Step();
    }
};

}  // namespace Tolvar::SDK
