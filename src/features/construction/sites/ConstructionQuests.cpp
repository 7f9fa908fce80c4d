/*
 * Implements quests that ask for a finished building or for a certain upgrade. The shared base
 * finds matching buildings, remembers in `isMet` that the goal was reached, and saves that flag;
 * the two quests supply the event to listen to and the test in `IsDone`. Events lead to
 * `CheckComplete`, while `OnObjectiveStart` deals with a goal that was reached earlier.
 */
#include "construction/sites/ConstructionQuests.h"

#include "core/data/JSONHelper.h"
#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "entities/map/ExShow.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/upgrades/ComponentUpgrades.h"
#include "gui/windows/GUIController.h"

namespace Tolvar::SDK {

void QuestLogicOfBuilding::Describe(TypeBuilder<QuestLogicOfBuilding>& type) {
    type.Base<QuestLogic>()
        .Field("EntityType", &QuestLogicOfBuilding::EntityType)
        .Field("instantComplete", &QuestLogicOfBuilding::instantComplete);
}

// Buildings that were done beforehand count only with `instantComplete`. A goal already recorded
// in `isMet`, for instance one restored from a save, completes the objective in either case.
void QuestLogicOfBuilding::OnObjectiveStart() {
    if (instantComplete && !FindBuildings(true).empty()) isMet = true;
    if (isMet) Complete();
}

std::vector<Ref<EntityBase>> QuestLogicOfBuilding::FindBuildings(bool isDone) const {
    return PlayerEntities::Current()->FindAll([&](const EntityBase& building) {
        // `IsDone` may return no value, which equals neither true nor false, so a building to
        // which the question doesn't apply is left out of both searches.
        return IsWanted(building) && !building.IsTemporary() && IsDone(building) == isDone;
    });
}

// `isMet` is never set back here, so the goal stays reached even if the building is removed
// afterwards.
void QuestLogicOfBuilding::CheckComplete(const EntityBase& building) {
    if (!IsWanted(building)) return;
    isMet = true;
    ReportProgress(true);
}

QuestLogic::Info QuestLogicOfBuilding::InfoWith(std::string text) {
    return {this, std::move(text), isMet ? 1.0 : 0.0, 1, EntityType ? EntityType->Icon() : nullptr};
}

// Points to the buildings that still have to be finished or upgraded, and opens the shop if there
// are none.
void QuestLogicOfBuilding::Show() {
    const std::vector<Ref<EntityBase>> buildings = FindBuildings(false);
    if (buildings.empty()) return GUIController::ShowShop(EntityType);
    ExShow::ShowObject(this, std::vector<Ref<IObjectGetter>>(buildings.begin(), buildings.end()));
}

Shared<JsonObject> QuestLogicOfBuilding::Serialize() const {
    const Shared<JsonObject> saved = QuestLogic::Serialize();
    saved->Set("c", isMet);
    return saved;
}

void QuestLogicOfBuilding::Deserialize(const Shared<JsonObject>& saved) {
    QuestLogic::Deserialize(saved);
    isMet = JSONHelper::Get(saved, "c", false);
}

// Construction --------------------------------------------------------------------------------------------------------

void QuestConstructionComplete::Describe(TypeBuilder<QuestConstructionComplete>& type) {
    type.Base<QuestLogicOfBuilding>().Constant("Name", "Quests/Upgrades/ConstructionComplete");
}

void QuestConstructionComplete::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    ListenUntilEnd(EntityBase::OnComplete, [this](EntityBase& building) { CheckComplete(building); });
}

// Has a value for any building, unlike the upgrade quest's version.
std::optional<bool> QuestConstructionComplete::IsDone(const EntityBase& building) const {
    return building.IsComplete();
}

std::optional<QuestLogic::Info> QuestConstructionComplete::GetObjectivesInfo() {
    return InfoWith(Language::Get(
        "QuestRepairEntity", {ExLocalization::CapitalLocalize(EntityType ? EntityType->Title() : "any_building")}));
}

// Upgrades ------------------------------------------------------------------------------------------------------------

void QuestLogicDoUpgrade::Describe(TypeBuilder<QuestLogicDoUpgrade>& type) {
    type.Base<QuestLogicOfBuilding>()
        .Constant("Name", "Quests/Upgrades/DoUpgrade")
        .Field("UpgradeIndex", &QuestLogicDoUpgrade::UpgradeIndex);
}

void QuestLogicDoUpgrade::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    ListenUntilEnd(ComponentUpgradesData::OnUpgradeRecieved, [this](ComponentUpgradesData& upgrades, int index) {
        // Only the event for exactly this upgrade counts, whereas `IsDone` also accepts a building
        // that is already past it.
        if (index == UpgradeIndex) CheckComplete(*upgrades.Entity());
    });
}

std::optional<bool> QuestLogicDoUpgrade::IsDone(const EntityBase& building) const {
    const auto upgrades = ComponentUpgradesData::Of(building);
    // The index counts from 0 and the level from 1, so upgrade 2 is done from level 3 on. A
    // building without upgrades gives no value.
    return upgrades ? std::optional(upgrades->UpgradeLevel() > UpgradeIndex) : std::nullopt;
}

std::optional<QuestLogic::Info> QuestLogicDoUpgrade::GetObjectivesInfo() {
    return InfoWith(Language::Get("QuestDoUpgrade", DescriptionValues()));
}

}  // namespace Tolvar::SDK
