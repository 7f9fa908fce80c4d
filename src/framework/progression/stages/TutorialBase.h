#pragma once

#include "progression/stages/StageRun.h"
#include "progression/stages/StageTargets.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// The root of a tree of stages: it begins the first, moves on whenever the current one completes, and stops after the
/// last. Unlike a linear branch, it begins a complete stage anew and stops at a missing one.
class TutorialBase : public Component, public ITutorialStageController {
public:
    static void Describe(TypeBuilder<TutorialBase>& type);
    static void Reset() { active.clear(); }

    static StaticEvent<TutorialBase&> OnGlobalStartEvent, OnGlobalStopEvent;
    /// Raised with the new stage index when a root moves on.
    static StaticEvent<TutorialBase&, int> OnGlobalContinueEvent;
    /// Raised before a root begins its first stage, and before it ends any stage.
    static StaticEvent<TutorialBase&, TutorialStage&> OnGlobalStageBegin, OnGlobalStageEnd;

    /// Returns the roots that have raised their start event and not yet their stop event. A Tutorial raises neither.
    static const std::vector<Ref<TutorialBase>>& Active() { return active; }

    StageList Stages;

    /// Starts a run. A root that has no stages or is already playing raises its stop event instead.
    void Begin();
    void Stop();
    /// Stops as a weak root, without calling OnStop.
    void Break();
    /// Stops without notifying the listeners of the stop event, and destroys the root's object.
    void Destroy();
    virtual bool IsPlaying() const { return isPlaying; }

    Ref<TutorialStage> Stage() const { return StageAt(Stages, stageIndex); }
    int StageIndex() const { return stageIndex; }
    /// Makes `stage` the current stage without beginning it.
    void SetStage(const Ref<TutorialStage>& stage) { stageIndex = IndexIn(Stages, stage); }
    SceneObject& GetNode() const { return GetObject(); }

    Component& AsComponent() override { return *this; }
    void RefreshLinks() override;
    StageList GetStages() const override { return Stages; }
    Ref<TutorialStage> currentStage() const override { return Stage(); }
    int GetCost() const override { return TotalCost(Stages); }
    void StateChange(const Ref<TutorialStage>& stage) override;
    /// Does nothing while the player visits another town.
    void TryContinue() override;
    ITutorialStageController* Root() override { return this; }
    StageRun& Run() override { return run; }
    bool IsWeak() const override { return isWeak; }
    void SetWeak(bool weak) override { isWeak = weak; }
    std::vector<Action<bool()>>& Conditions() override { return conditions; }
    Component& TargetsKey() override { return *this; }
    StageTargets& TargetLists() override { return targets; }
    std::optional<std::string> InstancePrefix() const override;

    void OnFilled() override { Adopt(Stages); }
    void OnEnable() override { RefreshLinks(); }
    void OnDestroy() override;

protected:
    TutorialBase() = default;

    /// Raises the start event.
    virtual void OnBegin();
    /// Hides the root's pointer and raises the stop event.
    virtual void OnStop();

private:
    /// Returns false if ending the stage made the root stop, restart or jump.
    bool EndCurrentStage();
    void BeginCurrentStageOrStop();
    /// Returns false if ending the current stage has already finished the run.
    bool FinishRun();
    void RaiseStop();

    static inline std::vector<Ref<TutorialBase>> active;

    int stageIndex = -1;
    uint32_t runNumber = 0;  // changes whenever a run begins or ends
    bool isPlaying = false, isWeak = false, isDestroying = false;
    std::vector<Action<bool()>> conditions;
    StageTargets targets;
    StageRun run;
};

}  // namespace Tolvar::SDK
