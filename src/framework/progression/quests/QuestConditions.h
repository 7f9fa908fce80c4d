#pragma once

#include "engine/events/Subscriptions.h"
#include "engine/graphs/GraphTask.h"
#include "items/experience/UnlockConditionLevel.h"
#include "player/conditions/ConditionPlayer.h"
#include "progression/stages/TutorialStage.h"

// The ways in which designer data asks about quests. An unknown id names a quest that never runs or completes. Acts
// are counted from 0.

namespace Tolvar::SDK {

class QuestData;
class QuestManager;

/// Unlocked once the player has the required level and has started or completed the listed quests.
class UnlockConditionQuests final : public UnlockConditionLevel {
public:
    static void Describe(TypeBuilder<UnlockConditionQuests>& type);

    std::vector<int> QuestsStarted, QuestsComplete;

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;
    using UnlockConditionLevel::IsUnlocked;
    /// The tags are the keys of the lock messages, which get the quest's title. An empty tag selects the default.
    bool IsUnlocked(bool showLockMessage, const std::string& completeTag, const std::string& beginTag);

private:
    bool CheckUnlocked(bool showLockMessage) override { return CheckUnlocked(showLockMessage, {}, {}); }
    bool CheckUnlocked(bool showLockMessage, const std::string& completeTag, const std::string& beginTag);
    bool CheckQuests(bool showLockMessage, const std::string& completeTag = {}, const std::string& beginTag = {}) const;

    std::string defaultBeginTag = "quest_required", defaultCompleteTag = "quest_required";
    Subscriptions subscriptions;
};

/// Unlocked once a quest has reached an act or is complete.
class UnlockConditionQuestStage final : public UnlockConditionPlayer {
public:
    static void Describe(TypeBuilder<UnlockConditionQuestStage>& type);

    bool Init(Ref<Tracked> newOwner) override;
    void Unsubscribe() override;
    using UnlockConditionPlayer::IsUnlocked;
    bool IsUnlocked(bool showLockMessage, const std::string& beginTag);

private:
    bool CheckUnlocked(bool showLockMessage) override { return CheckUnlocked(showLockMessage, {}); }
    bool CheckUnlocked(bool showLockMessage, const std::string& beginTag) const;

    int questID = -1, stageIndex = 1;
    std::string defaultTag = "quest_required";
    Subscriptions subscriptions;
};

/// The base of conditions that are evaluated whenever a quest begins, reaches an act or completes.
class ConditionQuest : public ConditionPlayer {
public:
    static void Describe(TypeBuilder<ConditionQuest>& type) { type.Base<ConditionPlayer>(); }

protected:
    virtual bool Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const = 0;

    int QuestId = -1;

private:
    void OnLoaded(Player& player) override;
    void OnUnloaded(Player&) override { subscriptions.Clear(); }
    void OnDeInit() override;

    Subscriptions subscriptions;
};

/// True once the quest has begun.
class ConditionQuestBegin final : public ConditionQuest {
public:
    static void Describe(TypeBuilder<ConditionQuestBegin>& type);

private:
    bool Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const override;
};

class ConditionQuestComplete final : public ConditionQuest {
public:
    static void Describe(TypeBuilder<ConditionQuestComplete>& type);

private:
    bool Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const override;
};

/// True from the quest's beginning until its completion.
class ConditionQuestPlaying final : public ConditionQuest {
public:
    static void Describe(TypeBuilder<ConditionQuestPlaying>& type);

private:
    bool Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const override;
};

/// True once the quest has reached an act or is complete.
class ConditionQuestStage final : public ConditionQuest {
public:
    static void Describe(TypeBuilder<ConditionQuestStage>& type);

private:
    bool Evaluate(const QuestManager& quests, const Ref<QuestData>& quest) const override;

    int StageIndex = 1;
};

/// Waits until a quest is complete or, if `stageIndex` is positive, has reached that act.
class TutorialConditionQuestComplete final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionQuestComplete>& type);
    std::string Autoname() const override;

private:
    void Begin() override;
    bool IsMet() const;

    Ref<QuestData> Quest;
    int stageIndex = -1;
    bool ExecuteIfAlreadyComplete = true, ExecuteAfterComplete = true;
};

/// Waits until a quest is running or complete.
class TutorialConditionQuestStarted final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionQuestStarted>& type);
    std::string Autoname() const override;

private:
    void Begin() override;

    Ref<QuestData> Quest;
};

/// A graph condition on the state of a quest.
class CheckQuestData final : public ConditionTask {
public:
    static void Describe(TypeBuilder<CheckQuestData>& type);

    enum class CheckQuestType { IsComplete, IsPlaying, IsPlayingOrComplete, IsIgnoredInCommonCount };

private:
    bool OnCheck() override;

    GraphParameter<int> QuestID;
    GraphParameter<CheckQuestType> CheckType;
};

}  // namespace Tolvar::SDK
