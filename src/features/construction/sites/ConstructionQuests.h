#pragma once

#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

class EntityData;

/// Base of the objectives that are met once by an event of a building.
class QuestLogicOfBuilding : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicOfBuilding>& type);

    void Show() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

protected:
    void OnObjectiveStart() override;
    /// Meets the objective if `building` is of the wanted record.
    void CheckComplete(const EntityBase& building);
    Info InfoWith(std::string text);

    Ref<EntityData> EntityType;  // If it is null, any building counts.

private:
    bool isMet = false;
};

/// Waits until a building is completed, in whichever way it was built.
class QuestConstructionComplete final : public QuestLogicOfBuilding {
public:
    static void Describe(TypeBuilder<QuestConstructionComplete>& type);

    std::optional<Info> GetObjectivesInfo() override;

private:
    void OnQuestBegin() override;
    void OnObjectiveStart() override;

    bool instantComplete = false;  // A building that already stands counts too.
};

/// Waits until an upgrade is taken at once. An upgrade that is built through a site doesn't count.
class QuestLogicDoUpgrade final : public QuestLogicOfBuilding {
public:
    static void Describe(TypeBuilder<QuestLogicDoUpgrade>& type);

    std::optional<Info> GetObjectivesInfo() override;
    /// Without an `EntityType`, shows a building that can take the upgrade next.
    void Show() override;

private:
    void OnQuestBegin() override;
    std::vector<std::string> DescriptionValues() const override { return {std::to_string(UpgradeIndex + 1)}; }

    int UpgradeIndex = 0;
};

}  // namespace Tolvar::SDK
