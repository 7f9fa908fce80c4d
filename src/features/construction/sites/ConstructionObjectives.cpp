/*
 * Lets conditions, tutorials and statistics follow construction. All three listen to static events
 * of entities or upgrades; the condition and the tutorial step then look at the current state
 * instead of relying on what the event carries, while the statistics use the event's own data.
 */
#include "construction/sites/ConstructionObjectives.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/facades/StatEvent.h"
#include "core/facades/Statistics.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/upgrades/ComponentUpgrades.h"

namespace Tolvar::SDK {

void ConditionConstructionComplete::Describe(TypeBuilder<ConditionConstructionComplete>& type) {
    type.Name("ConditionConstructionComplete")
        .Base<Condition>()
        .Field("constructionData", &ConditionConstructionComplete::constructionData);
}

// The entity is looked up once, here. Without a record or a matching entity the condition stays
// false, even if such a building is placed later.
void ConditionConstructionComplete::OnInit() {
    constructionEntity = constructionData ? PlayerEntities::Current()->GetEntity(*constructionData) : nullptr;
    EntityBase::OnComplete.Add<&ConditionConstructionComplete::OnConstructioncompleted>(this);
    SetTrue(CheckTrue());
}

void ConditionConstructionComplete::OnDeInit() {
    EntityBase::OnComplete.Remove<&ConditionConstructionComplete::OnConstructioncompleted>(this);
}

void TutorialConditionUpgradeLevel::Describe(TypeBuilder<TutorialConditionUpgradeLevel>& type) {
    type.Base<TutorialCondition>()
        .Constant("Name", "Entities/Upgrades/GotUpgradeLevel")
        .Field("level", &TutorialConditionUpgradeLevel::level);
}

void TutorialConditionUpgradeLevel::Begin() {
    CompleteWhen(ComponentUpgradesData::OnUpgradeRecieved, [this] { return CheckComplete(); });
}

bool TutorialConditionUpgradeLevel::CheckComplete() {
    return std::ranges::any_of(GetTargets(), [this](const Ref<EntityBase>& target) {
        // Levels count from 1 and upgrade indices from 0, so level 1 asks for upgrade 0.
        return target->GetData<ComponentUpgradesData>()->IsUpgradeTaken(level - 1);
    });
}

void UpgradeEvents::SubscribeEvents() {
    ComponentUpgradesData::OnUpgradeRecieved.Add([](ComponentUpgradesData& upgrades, int index) {
        // The event's value joins the record's name and the upgrade's index: upgrade 0 of a record
        // named Mill is reported as Mill_0.
        Statistics::SetEvent(StatEvent::UP_BOUGHT, {fmt::format("{}_{}", upgrades.Data()->Name(), index)});
    });
}

}  // namespace Tolvar::SDK
