#pragma once

#include "entities/base/EntityBase.h"
#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

/// Base of the objectives that are met once by an event of a building.
class QuestLogicOfBuilding : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicOfBuilding>& type);

    void Show() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void OnObjectiveStart() override;
    /// Returns whether the event has already happened to `building`, or nothing if it can't happen to it.
    virtual std::optional<bool> IsDone(const EntityBase& building) const = 0;
    /// Meets the objective if `building` is of the wanted record.
    void CheckComplete(const EntityBase& building);
    Info InfoWith(std::string text);

    Ref<EntityData> EntityType;  // If it is null, any building counts.

private:
    bool IsWanted(const EntityBase& building) const { return !EntityType || EntityType == &building.EntityData(); }
    /// Returns the wanted buildings to which the event has happened, or those to which it still can.
    std::vector<Ref<EntityBase>> FindBuildings(bool isDone) const;

    bool instantComplete = false;  // What happened before the quest counts too.
    bool isMet = false;
};

/// Waits until a building is completed, in whichever way it was built.
class QuestConstructionComplete final : public QuestLogicOfBuilding {
public:
    static void Describe(TypeBuilder<QuestConstructionComplete>& type);

    std::optional<Info> GetObjectivesInfo() override;

private:
    void OnQuestBegin() override;
    std::optional<bool> IsDone(const EntityBase& building) const override;
};

/// Waits for an upgrade from the upgrade window. One that a site has built counts only through `instantComplete`.
class QuestLogicDoUpgrade final : public QuestLogicOfBuilding {
public:
    static void Describe(TypeBuilder<QuestLogicDoUpgrade>& type);

    std::optional<Info> GetObjectivesInfo() override;

private:
    void OnQuestBegin() override;
    std::optional<bool> IsDone(const EntityBase& building) const override;
    std::vector<std::string> DescriptionValues() const override { return {std::to_string(UpgradeIndex + 1)}; }

    int UpgradeIndex = 0;
};

}  // namespace Tolvar::SDK
