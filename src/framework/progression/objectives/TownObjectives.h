#pragma once

#include "core/data/StringHashed.h"
#include "progression/quests/QuestLogicOf.h"

// Objectives about buildings and population.

namespace Tolvar::SDK {

class EntityBase;
class EntityData;
struct EntityBuildData;

/// Asks the player to own a number of entities of one kind or category.
class QuestLogicBuild : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicBuild>& type);

    enum class Kind { ByKind, ByCategory };

    /// Returns the number of the player's entities that count.
    virtual int GetProgress() const;

    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;
    std::string Autoname() const override { return "Build: " + ObjectiveName(); }
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;
    void OnOwnerEnd() override { currentPack = nullptr; }

    std::string ObjectiveName() const;
    bool IsSelected(const EntityBase& entity) const;
    std::vector<Ref<EntityBase>> OwnedEntities() const;
    void RefreshReady();
    void NoteBuilt(EntityBase& entity);
    /// Finishes the first job of a selected entity that has just been built.
    void TrySpeedUp(EntityBase& entity, bool isBuilt) const;

    Kind SelectionType = Kind::ByKind;
    Ref<EntityData> Data;  // Its shop offer also decides whether the objective is ready.
    StringHashed Category;
    int Count = 1;  // A negative count means that many more than the player owns when the quest begins.
    bool AutomaticSpeedUp = false;
    bool IncludeIncomplete = false;  // Entities count as soon as their construction starts.

    const EntityBuildData* currentPack = nullptr;
};

class QuestLogicIncreasePopulation_Objective final : public Objective {
public:
    static void Describe(TypeBuilder<QuestLogicIncreasePopulation_Objective>& type);

    /// The share of the room below the population limit that the player has to fill.
    float Koef = 0.2f;
    int TargetPopulation = 50, StartPopulation = 0;

    void OnGenerate() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;
};

/// Asks the player to raise the population. The quest is abandoned if there is too little room for that.
class QuestLogicIncreasePopulation final : public QuestLogicOf<QuestLogicIncreasePopulation_Objective> {
public:
    static void Describe(TypeBuilder<QuestLogicIncreasePopulation>& type);

    /// Returns the number of people to add.
    int GetCost() const override { return Obj() != nullptr ? Obj()->TargetPopulation - Obj()->StartPopulation : 0; }
    bool ShouldAbandon() override { return Obj() != nullptr && GetCost() < AbandonTreshold; }
    ItemList GetBonusReward() override { return Scaled(RewardPerMan, GetCost()); }
    std::optional<Info> GetObjectivesInfo() override;
    void Show() override;

private:
    void OnObjectiveStart() override;
    bool IsMet() const;

    int AbandonTreshold = 10;
    std::vector<ItemLight> RewardPerMan;
    StringHashed ShowMeCategory;
};

/// A retired stage that old content may still contain. It logs an error and completes.
class QuestLogicDeliveryStart final : public TutorialAction {
public:
    static void Describe(TypeBuilder<QuestLogicDeliveryStart>& type);

private:
    void Begin() override;
};

}  // namespace Tolvar::SDK
