#pragma once

#include "progression/stages/StageRun.h"
#include "progression/stages/TutorialParallel.h"
#include "progression/stages/TutorialPrefab.h"

namespace Tolvar::SDK {

class Achievement;

/// One of an observer's lists of stages. By default an empty list never completes.
class AchievementLinear final : public TutorialPrefab {
public:
    static void Describe(TypeBuilder<AchievementLinear>& type);

    bool IsContinueOnEmpty = false;

private:
    bool ContinueOnEmpty() const override { return IsContinueOnEmpty; }
};

/// Turns game events into the steps of one achievement. It runs its preparatory list once, and then its success list
/// and its failure list side by side, over and over. A completed success list adds steps, and a completed failure list
/// discards them.
class AchievementObserver final : public Component, public ITutorialStageController {
public:
    static void Describe(TypeBuilder<AchievementObserver>& type);

    /// Starts counting for `achievement`, or for the previous owner if it is null.
    void Begin(const Ref<Achievement>& achievement);
    void End();
    bool IsStarted() const { return isStarted; }
    const Ref<Achievement>& Owner() const { return owner; }

    Component& AsComponent() override { return *this; }
    void RefreshLinks() override;
    StageList GetStages() const override { return stages; }
    Ref<TutorialStage> currentStage() const override { return current; }
    int GetCost() const override { return TotalCost(stages); }
    void StateChange(const Ref<TutorialStage>&) override {}
    void TryContinue() override;
    ITutorialStageController* Root() override { return this; }
    StageRun& Run() override { return run; }
    bool IsWeak() const override { return isWeak; }
    void SetWeak(bool weak) override { isWeak = weak; }
    std::vector<Action<bool()>>& Conditions() override { return conditions; }
    Component& TargetsKey() override { return *this; }
    StageTargets& TargetLists() override { return targets; }
    void OnEndlessLoop() override { End(); }

    void OnEnable() override { RefreshLinks(); }
    void OnDestroy() override;

private:
    void BeginStage(const Ref<TutorialStage>& stage);
    void FinishCycle();
    void UpdateSteps();

    Ref<AchievementLinear> preparatoryActions, successConditions, failureConditions;
    Ref<TutorialParallel> conditionsParallel;  // holds the success and failure lists, and must have AnyIsFine set
    StageList stages;

    Ref<Achievement> owner;
    Ref<TutorialStage> current;
    bool isStarted = false, isWeak = false;
    std::vector<Action<bool()>> conditions;
    StageTargets targets;
    StageRun run;
};

}  // namespace Tolvar::SDK
