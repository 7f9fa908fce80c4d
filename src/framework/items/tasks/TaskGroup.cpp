/*
 * Keeps a set of sub-tasks in step with one main task. Init attaches the group to a user's events
 * and to the global task events, and the handlers that receive a quest ignore those that aren't
 * theirs. A sub-task's change of state can move the main task to Pending or drop it, while
 * completion of the main task completes the sub-tasks. DeInit removes the subscriptions before it
 * closes the sub-tasks.
 */
#include "items/tasks/TaskGroup.h"

#include <algorithm>

#include "items/tasks/Tasks.h"

namespace Tolvar::SDK {

void TaskGroup::Describe(TypeBuilder<TaskGroup>& type) {
    type.Name("Tolvar.SDK.Quests.TaskGroup")
        .Field("taskGenerator", &TaskGroup::taskGenerator)
        .Field("key", &TaskGroup::key)
        .Field("groupSize", &TaskGroup::groupSize);
}

void TaskGroup::Init(const Ref<ITaskUserEx>& user, Shared<QuestInfo> main) {
    if (!user) return;
    // Leaving the former user first prevents double subscriptions. Fill needs mainTask, and runs
    // before the new subscriptions so that the state changes it makes don't reach
    // HandleStateChange.
    Unsubscribe();
    mainTask = std::move(main);
    if (tasks.empty()) Fill();
    owner = user;
    owner->OnDropRequest.Add<&TaskGroup::HandleDropRequest>(this);
    owner->OnRequestComplete.Add<&TaskGroup::HandleRequestComplete>(this);
    owner->OnGenerateTasks.Add<&TaskGroup::HandleGenerateTasks>(this);
    owner->OnTakeReward.Add<&TaskGroup::HandleTakeReward>(this);
    QuestInfo::OnStateChange.Add<&TaskGroup::HandleStateChange>(this);
    Tasks::OnGlobalQuestComplete.Add<&TaskGroup::HandleQuestComplete>(this);
}

void TaskGroup::DeInit() {
    // Read before Unsubscribe clears the owner. A group that wasn't started keeps its tasks, such
    // as those given to SetTasks.
    const bool wasStarted = static_cast<bool>(owner);
    Unsubscribe();
    if (wasStarted) CloseTasks();
}

void TaskGroup::Unsubscribe() {
    QuestInfo::OnStateChange.Remove<&TaskGroup::HandleStateChange>(this);
    Tasks::OnGlobalQuestComplete.Remove<&TaskGroup::HandleQuestComplete>(this);
    if (const Ref<ITaskUserEx> user = std::exchange(owner, {})) {
        user->OnDropRequest.Remove<&TaskGroup::HandleDropRequest>(this);
        user->OnRequestComplete.Remove<&TaskGroup::HandleRequestComplete>(this);
        user->OnGenerateTasks.Remove<&TaskGroup::HandleGenerateTasks>(this);
        user->OnTakeReward.Remove<&TaskGroup::HandleTakeReward>(this);
    }
}

void TaskGroup::Fill() {
    const bool isRunning = mainTask && mainTask->State() != QuestState::None;
    for (int i = 0; i < groupSize; ++i) {
        tasks.push_back(isRunning && taskGenerator ? Tasks::Active()->AddQuest(taskGenerator)
                                                   : MakeShared<QuestInfo>());
    }
    for (const Shared<QuestInfo>& task : GetTasks()) task->SetState(isRunning ? QuestState::Active : QuestState::None);
}

void TaskGroup::CloseTasks() {
    const Ref<Tasks> store = Tasks::Active();
    // The member is emptied first, so HandleStateChange no longer recognises these tasks while
    // they end.
    for (const Shared<QuestInfo>& task : std::exchange(tasks, {})) {
        if (!store || std::ranges::count(store->ActiveQuests(), task) == 0) continue;
        // Rejecting marks a premade sub-task as finished, while cancelling lets it be offered
        // again. HandleStateChange clears mainTask beforehand, so its sub-tasks are cancelled.
        if (mainTask && mainTask->State() == QuestState::None) {
            store->QuestReject(task);
        } else {
            store->QuestCancel(task);
        }
    }
}

void TaskGroup::HandleStateChange(QuestInfo& quest) {
    if (!mainTask || std::ranges::none_of(tasks, [&](const auto& task) { return task == &quest; })) return;
    const auto isActive = [](const Shared<QuestInfo>& task) { return task && task->State() == QuestState::Active; };
    if (mainTask->State() == QuestState::None) {
        // Clearing mainTask first makes nested calls return at once; the local pointer keeps the
        // task alive for the event.
        const Shared<QuestInfo> dropped = std::exchange(mainTask, nullptr);
        CloseTasks();
        OnDropRequest.Raise(*this, *dropped);
    } else if (!mainTask->IsComplete() && std::ranges::none_of(tasks, isActive)) {
        // With three sub-tasks, this happens when the last active one leaves Active. A complete
        // main task isn't set back.
        mainTask->SetState(QuestState::Pending);
    }
}

void TaskGroup::HandleRequestComplete(ITaskUserEx&, QuestInfo& quest) {
    if (mainTask != &quest) return;
    // GetTasks returns a copy, so the loop survives handlers that empty the member.
    for (const Shared<QuestInfo>& task : GetTasks()) {
        if (task && task->State() == QuestState::Active) task->SetState(QuestState::None);
    }
    OnRequestComplete.Raise(*this, quest);
}

void TaskGroup::HandleTakeReward(ITaskUserEx&, QuestInfo& quest) {
    if (mainTask == &quest) OnTakeReward.Raise(*this, quest);
}

void TaskGroup::HandleDropRequest(ITaskUserEx&, QuestInfo& quest) {
    if (mainTask == &quest) OnDropRequest.Raise(*this, quest);
}

void TaskGroup::HandleQuestComplete(Tasks&, QuestInfo& quest) {
    if (mainTask != &quest) return;
    for (const Shared<QuestInfo>& task : GetTasks()) Tasks::Active()->QuestComplete(task, Tasks::Notify::Silent);
}

}  // namespace Tolvar::SDK
