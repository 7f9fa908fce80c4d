#pragma once

#include "progression/stages/TutorialBranch.h"

namespace Tolvar::SDK {

/// A linear branch: it runs its stages one after another and skips those that are already complete. Stages that are
/// added during a run are destroyed when the branch ends.
class TutorialPrefab : public TutorialBranch {
public:
    static void Describe(TypeBuilder<TutorialPrefab>& type);

    /// Appends a stage that holds the branch until code completes it or jumps past it.
    TutorialStage& AddPause();
    /// Appends a stage that calls `action` and completes.
    TutorialStage& AddExecute(Action<> action);
    /// Returns the branch's label in statistics and logs.
    std::string instanceName();

    int GetCost() const override;
    void StateChange(const Ref<TutorialStage>& stage) override;
    void TryContinue() override;

protected:
    /// What happens after the last stage: the branch completes, the hook is asked again, or the branch waits for the
    /// next TryContinue.
    enum class StateRes { Continue, Repeat, Stop };

    void Begin() override;
    void End() override;

    /// If this returns false, a branch without stages waits until some are added and TryContinue is called.
    virtual bool ContinueOnEmpty() const { return true; }
    /// Called before the first stage begins. It may add stages, jump, or complete the branch.
    virtual void OnBegin() {}
    virtual void OnEnd() {}
    /// Called with the stage that has just ended.
    virtual void OnStageChanged(TutorialStage&) {}
    virtual StateRes OnStageChangedLast() { return StateRes::Continue; }

private:
    /// Returns false if ending the stage made the branch end, restart or jump.
    bool EndCurrentStage();
    /// Returns false if the branch has to wait.
    bool PassEndOfList();
    void RestoreStages();

    bool paused = false;
    bool hasSourceStages = false;
    StageList sourceStages;  // the designer's list, while the branch runs
};

}  // namespace Tolvar::SDK
