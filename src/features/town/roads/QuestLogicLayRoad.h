#pragma once

#include "progression/quests/QuestLogic.h"

namespace Tolvar::SDK {

class EntityData;

/// The objective of buying `Count` cells of any road.
class QuestLogicLayRoad final : public QuestLogic {
public:
    static void Describe(TypeBuilder<QuestLogicLayRoad>& type);

    std::optional<Info> GetObjectivesInfo() override;
    /// Opens the shop at `Road`.
    void Show() override;
    Shared<JsonObject> Serialize() const override;
    void Deserialize(const Shared<JsonObject>& saved) override;

private:
    void OnObjectiveStart() override;

    Ref<EntityData> Road;
    int Count = 1;
    int laid = 0;
};

}  // namespace Tolvar::SDK
