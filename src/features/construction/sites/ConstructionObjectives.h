#pragma once

#include "core/runtime/Condition.h"
#include "entities/base/EntityBase.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Holds while a building is complete. It watches the first entity of the record that exists when it is initialised.
class ConditionConstructionComplete final : public Condition {
public:
    static void Describe(TypeBuilder<ConditionConstructionComplete>& type);

    bool CheckTrue() const { return constructionEntity && constructionEntity->IsComplete(); }

private:
    void OnInit() override;
    void OnDeInit() override;
    void OnConstructioncompleted() { SetTrue(CheckTrue()); }

    Ref<EntityData> constructionData;

    Ref<EntityBase> constructionEntity;
};

/// Waits until the effect of an upgrade level is active on one of the targets.
class TutorialConditionUpgradeLevel final : public TutorialCondition {
public:
    static void Describe(TypeBuilder<TutorialConditionUpgradeLevel>& type);

private:
    void Begin() override;
    bool CheckComplete();

    int level = 1;
};

/// Reports upgrades to the statistics.
class UpgradeEvents {
public:
    /// Start-up hook, after the first scene.
    static void SubscribeEvents();
};

}  // namespace Tolvar::SDK
