#pragma once

#include "items/tasks/ITaskUser.h"

namespace Tolvar::SDK {

class Tasks;

/// The sub-tasks of one main task. The main task becomes Pending when no sub-task is active any longer, and the
/// sub-tasks end when the main task does. The group's own events pass the main task.
class TaskGroup final : public Counted, public ITaskUserEx {
public:
    static void Describe(TypeBuilder<TaskGroup>& type);

    /// Returns the name by which the holder matches the group with a main task.
    const std::string& Key() const { return key; }
    int GroupSize() const { return groupSize; }
    const Shared<QuestInfo>& MainTask() const { return mainTask; }
    /// Returns the user that the group follows, or none while the group is stopped.
    const Ref<ITaskUserEx>& Owner() const { return owner; }

    Ref<TaskData> GetTaskGenerator() const override { return taskGenerator; }
    std::vector<Shared<QuestInfo>> GetTasks() const override { return tasks; }
    /// Sets sub-tasks restored from a save. Call it before Init.
    void SetTasks(std::vector<Shared<QuestInfo>> restored) { tasks = std::move(restored); }

    /// Starts following `user` and `main`, and creates the sub-tasks unless the group has some.
    void Init(const Ref<ITaskUserEx>& user, Shared<QuestInfo> main);
    /// Closes the sub-tasks and stops following.
    void DeInit();

private:
    void Fill();
    void CloseTasks();
    void Unsubscribe();

    void HandleStateChange(QuestInfo& quest);
    void HandleGenerateTasks() { OnGenerateTasks.Raise(*this); }
    void HandleRequestComplete(ITaskUserEx&, QuestInfo& quest);
    void HandleTakeReward(ITaskUserEx&, QuestInfo& quest);
    void HandleDropRequest(ITaskUserEx&, QuestInfo& quest);
    void HandleQuestComplete(Tasks&, QuestInfo& quest);

    Ref<TaskData> taskGenerator;
    std::string key;
    int groupSize = 3;

    std::vector<Shared<QuestInfo>> tasks;
    Shared<QuestInfo> mainTask;
    Ref<ITaskUserEx> owner;
};

}  // namespace Tolvar::SDK
