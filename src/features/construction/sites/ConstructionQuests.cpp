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
    type.Base<QuestLogic>().Field("EntityType", &QuestLogicOfBuilding::EntityType);
}

void QuestLogicOfBuilding::OnObjectiveStart() {
    if (isMet) Complete();
}

void QuestLogicOfBuilding::CheckComplete(const EntityBase& building) {
    if (EntityType && EntityType != &building.EntityData()) return;
    isMet = true;
    ReportProgress(true);
}

QuestLogic::Info QuestLogicOfBuilding::InfoWith(std::string text) {
    return {this, std::move(text), isMet ? 1.0 : 0.0, 1, EntityType ? EntityType->Icon() : nullptr};
}

void QuestLogicOfBuilding::Show() {
    if (!EntityType) return;
    if (!PlayerEntities::Current()->GetEntity(*EntityType)) return GUIController::ShowShop(EntityType);
    ExShow::ShowObject(this, *EntityType);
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
    type.Base<QuestLogicOfBuilding>()
        .Constant("Name", "Quests/Upgrades/ConstructionComplete")
        .Field("instantComplete", &QuestConstructionComplete::instantComplete);
}

void QuestConstructionComplete::OnQuestBegin() {
    QuestLogic::OnQuestBegin();
    ListenUntilEnd(EntityBase::OnComplete, [this](EntityBase& building) { CheckComplete(building); });
}

void QuestConstructionComplete::OnObjectiveStart() {
    const auto stands = [this](const EntityBase& building) {
        return EntityType == &building.EntityData() && building.IsComplete() && !building.IsTemporary();
    };
    const Ref<EntityBase> standing = instantComplete ? PlayerEntities::Current()->FindFirst(stands) : nullptr;
    if (standing) return CheckComplete(*standing);
    QuestLogicOfBuilding::OnObjectiveStart();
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
        if (index == UpgradeIndex) CheckComplete(*upgrades.Entity());
    });
}

void QuestLogicDoUpgrade::Show() {
    if (EntityType) return QuestLogicOfBuilding::Show();
    const Ref<EntityBase> building = PlayerEntities::Current()->FindFirst([this](const EntityBase& entity) {
        const auto upgrades = ComponentUpgradesData::Of(entity);
        return upgrades && entity.IsComplete() && upgrades->NextUpgradeIndex() == UpgradeIndex;
    });
    if (building) ExShow::ShowObject(this, *building);
}

std::optional<QuestLogic::Info> QuestLogicDoUpgrade::GetObjectivesInfo() {
    return InfoWith(Language::Get("QuestDoUpgrade", DescriptionValues()));
}

}  // namespace Tolvar::SDK
