#pragma once

#include "core/data/StringHashed.h"
#include "progression/quests/QuestLogicOf.h"

// Objectives about production. They count from the beginning of their quest.

namespace Tolvar::SDK {

class ComponentJobQueueData;
class EntityBase;
class EntityData;

class QuestLogicDoJob_Objective final : public Objective {
public:
    static void Describe(TypeBuilder<QuestLogicDoJob_Objective>& type);

    /// The goal is a random number from MinAdd to MaxAdd, plus Koef for each entity that the player owns.
    float Koef = 0;
    int MinAdd = 1, MaxAdd = 3;
    int Count = 0, Progress = 0;
    Ref<EntityData> EntityType;

    void OnGenerate() override { Progress = 0; }
    void Generate(int32_t category);
    /// Does nothing if `kind` is null.
    void Generate(const Ref<EntityData>& kind);
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void GenerateCount(size_t owned);
};

/// Asks the player to start or collect jobs at entities of one kind or category.
class QuestLogicDoJob final : public QuestLogicOf<QuestLogicDoJob_Objective> {
public:
    static void Describe(TypeBuilder<QuestLogicDoJob>& type);

    enum class SelectionKind { ByCategory, ByType };
    enum class JobKind { BeginJob, CollectDrop };
    using EntityDataList = std::vector<Ref<EntityData>>;

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    bool ShouldAbandon() override { return Obj() != nullptr && Obj()->Count < 1; }
    ItemList GetBonusReward() override;
    std::string GetObjectivesCorrect() override;

private:
    void OnGenerate() override;
    void OnQuestBegin() override;
    void OnObjectiveStart() override;
    void CountJob(const ComponentJobQueueData& jobs);
    Ref<EntityData> ChosenKind() const { return Obj() != nullptr ? Obj()->EntityType : nullptr; }

    SelectionKind QuestKind = SelectionKind::ByType;
    StringHashed Category;
    EntityDataList EntityList;  // One of the kinds that the player owns or can buy is picked.
    JobKind Job = JobKind::CollectDrop;
    bool RequireBonusActive = false;
    std::vector<ItemLight> RewardPerAction;
};

/// Asks the player to start an item's recipe a number of times.
class QuestLogicUseRecipe final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicUseRecipe>& type);

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    std::string Autoname() const override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnQuestEnd() override;
    void OnObjectiveStart() override;
    void RefreshReady();

    Ref<ItemData> item;
    int Count = 1;

    Ref<EntityData> producer;
    int progress = 0;
    ItemList recipeComponents;
    bool gotProducer = false;
};

}  // namespace Tolvar::SDK
