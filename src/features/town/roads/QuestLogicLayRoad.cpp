/*
 * Adds up the cells bought on any road until the total reaches `Count`, and keeps that total in
 * the save. `Road` only supplies the icon and the shop entry to open; it doesn't filter purchases.
 */
#include "town/roads/QuestLogicLayRoad.h"

#include "core/data/JSONHelper.h"
#include "core/localisation/Language.h"
#include "entities/base/EntityData.h"
#include "gui/windows/GUIController.h"
#include "town/roads/RoadBase.h"

namespace Tolvar::SDK {

void QuestLogicLayRoad::Describe(TypeBuilder<QuestLogicLayRoad>& type) {
    type.Base<QuestLogic>()
        .Constant("Name", "Quests/LayRoad")
        .Field("Road", &QuestLogicLayRoad::Road)
        .Field("Count", &QuestLogicLayRoad::Count);
}

void QuestLogicLayRoad::OnObjectiveStart() {
    // A total restored from the save may already be enough, and then no further purchase should be
    // needed.
    if (laid >= Count) return Complete();
    // With `Count` 5 and 3 cells laid, buying 4 makes 7 and reports the objective as reached.
    Listen(RoadBase::OnRoadBuyed, [this](int cellCount) { ReportProgress((laid += cellCount) >= Count); });
}

std::optional<QuestLogic::Info> QuestLogicLayRoad::GetObjectivesInfo() {
    return Info{this, Language::Get("quest_lay_road"), static_cast<double>(laid), static_cast<double>(Count),
                Road ? Road->Icon() : nullptr};
}

void QuestLogicLayRoad::Show() { GUIController::ShowShop(Road); }

Shared<JsonObject> QuestLogicLayRoad::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("c", laid);
    return saved;
}

void QuestLogicLayRoad::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    laid = JSONHelper::Get(saved, "c", 0);
}

}  // namespace Tolvar::SDK
