#pragma once

#include "items/tasks/QuestInfo.h"

namespace Tolvar::SDK {

class TaskGroup;

/// An owner of generated tasks, such as an order board, a character or a train.
class ITaskUser {
public:
    virtual ~ITaskUser() = default;
    virtual Ref<TaskData> GetTaskGenerator() const = 0;
    /// Returns the tasks by slot. An empty slot may be null.
    virtual std::vector<Shared<QuestInfo>> GetTasks() const = 0;
};

/// An owner of tasks that reports what happens to them. Each event passes the sender first.
class ITaskUserEx : public ITaskUser {
public:
    /// Raised after the tasks have been created or replaced.
    Event<ITaskUserEx&> OnGenerateTasks;
    /// Raised when the items have been handed over, the reward has been taken, or the player has dropped the task.
    Event<ITaskUserEx&, QuestInfo&> OnRequestComplete, OnTakeReward, OnDropRequest;
};

/// Reports the fulfilled requests of an entity. Code that counts requests prefers ITaskUserEx::OnTakeReward if the
/// entity has it.
class IOnRequestCompleteController {
public:
    virtual ~IOnRequestCompleteController() = default;

    /// Raised with the entity and the task.
    Event<Tracked&, QuestInfo&> OnRequestComplete;
};

/// An interface element that other code can observe. Each event passes the element.
class IUIElement {
public:
    virtual ~IUIElement() = default;

    Event<Tracked&> OnInit, OnDeInit, OnSelected;
};

class IHaveQuest : public virtual IUIElement {
public:
    virtual Shared<QuestInfo> GetQuestData() const = 0;
};

class IHaveTaskGroup : public virtual IUIElement {
public:
    virtual std::vector<Shared<TaskGroup>> GetTaskGroups() const = 0;
};

class IHaveTaskUser : public virtual IUIElement {
public:
    virtual Ref<ITaskUserEx> GetTaskUser() const = 0;
};

}  // namespace Tolvar::SDK
