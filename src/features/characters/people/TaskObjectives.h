#pragma once

// Objectives about generated tasks, visitors and achievements.

#include "characters/people/EntityNPC.h"
#include "items/tasks/TaskData.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

/// Asks the player to complete a number of tasks of one generator, regardless of which character or building offers
/// them.
class QuestLogicCompleteTasks final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicCompleteTasks>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    std::string GetObjectivesCorrect() override { return Target ? "" : "Target is not specified"; }

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    bool IsOfTarget(const QuestInfo& task) const { return Target && task.OwnerID == Target->ID(); }
    std::vector<Ref<EntityBase>> TaskUsers() const;
    void RefreshReady();
    /// Waits a frame, because a task's owner lets go of it only after the task store has reported its end.
    void RefreshReadySoon();
    void HandOutNext(const EntityNPC::QuestEnd& end) const;

    Ref<TaskData> Target;
    int Count = 1;
    bool IgnoreTimeouts = false;  // A character whose task is completed gets the next one at once.
    Ref<EntityData> shownEntity;  // What "Show me" leads to while nobody offers a task.
    int Progress = 0;
};

/// Asks the player to serve a queue of visitors, who appear one after another. Any character's task counts.
class QuestFeedMobsQueue final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestFeedMobsQueue>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    bool IsMet() const { return Progress >= MobQueue.size(); }
    Ref<EntityBase> FindVisitor(size_t index) const;
    void CallVisitor() const;
    void NoteServed();

    std::vector<Ref<EntityData>> MobQueue;
    Vec3 Position;
    size_t Progress = 0;
};

/// Waits until the player claims the reward of any achievement. It isn't listed in the quest window.
class QuestLogicAchievementCollect final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicAchievementCollect>& type);

    std::optional<Info> GetObjectivesInfo() override { return std::nullopt; }
    void Show() override {}

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    bool IsTaken = false;
};

/// Waits until all levels of any achievement have been reached and rewarded.
class QuestLogicDoAchievement final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicDoAchievement>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override {}

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override { Check(); }

    static bool IsMet();
    void Check();
};

}  // namespace Tolvar::SDK
