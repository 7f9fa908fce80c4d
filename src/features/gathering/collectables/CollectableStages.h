#pragma once

#include "progression/achievements/AchievementCondition.h"
#include "progression/quests/QuestLogicOf.h"
#include "progression/stages/TargetSelectionStages.h"

// The objectives and conditions about clearing the map.

namespace Tolvar::SDK {

class QuestLogicClearGarbage_Objective final : public Objective {
public:
    static void Describe(TypeBuilder<QuestLogicClearGarbage_Objective>& type);

    /// The share of the reachable garbage beyond `MinAmount` that the objective asks for.
    float Koef = 0;
    int MinAmount = 3, MaxAmount = 100;
    int GarbageCount = 0, Progress = 0;

    void OnGenerate() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// Asks the player to clear an amount of any garbage, which depends on how much of it is in reach.
class QuestLogicClearGarbage final : public QuestLogicOf<QuestLogicClearGarbage_Objective> {
public:
    static void Describe(TypeBuilder<QuestLogicClearGarbage>& type);

    bool ShouldAbandon() override { return Obj() != nullptr && Obj()->GarbageCount < Obj()->MinAmount; }
    int GetCost() const override { return Obj() != nullptr ? 2 * Obj()->GarbageCount : 0; }
    ItemList GetBonusReward() override { return Scaled(RewardPerClick, GetCost()); }
    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    std::vector<ItemLight> RewardPerClick;
};

/// Asks for the destruction of given entities. Only those that exist when the quest begins, or is loaded, count.
class QuestLogicDestroyObject final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicDestroyObject>& type);

    using SortType = TutorialActionSetTarget::SortType;

    bool IsById() const { return sortType == SortType::ByID; }
    bool ShouldAbandon() override { return !IsById() && targetsCount < 1; }
    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;
    std::vector<Ref<EntityBase>> FindTargets() const;

    std::string local = "QuestDestroyObject";  // The key of the title; the hint's key adds "_hint".
    int targetsCount = 0;
    SortType sortType = SortType::ByEntity;
    std::vector<TargetSelector> data{{}};

    int progress = 0;
    std::vector<Ref<EntityBase>> targets;
};

/// Waits until one of the tutorial's targets is collected.
class TutorialConditionEntityCollected final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionEntityCollected>& type);

private:
    void Begin() override;
};

/// Completes with every blow at a listed collectable.
class AchievementConditionDestroy final : public WithEntityFilter<TutorialCondition> {
public:
    static void Describe(TypeBuilder<AchievementConditionDestroy>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
