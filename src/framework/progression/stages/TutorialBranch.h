#pragma once

#include "progression/stages/StageTargets.h"
#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// A stage that owns further stages. To its own owner it is one stage; to its stages it is the owner.
class TutorialBranch : public TutorialAction, public ITutorialStageController {
public:
    static void Describe(TypeBuilder<TutorialBranch>& type);

    StageList Stages;

    /// Adds a new stage to this branch's object and inserts it at `position`, or at the end if that is out of range.
    TutorialStage& AddStage(const Type& type, int position = -1);
    template<class T>
    T& AddStage(int position = -1) {
        return static_cast<T&>(AddStage(Type::Of<T>(), position));
    }
    /// Removes the stage from the list and destroys it. Does nothing if there is no such stage.
    void RemoveStage(const Ref<TutorialStage>& stage) { RemoveStage(IndexIn(Stages, stage)); }
    void RemoveStage(int position);
    Ref<TutorialStage> LastStage() const { return Stages.empty() ? nullptr : Stages.back(); }
    virtual void UpdateFromObjects() {}

    /// With private storage, the branch's stages use target lists of their own instead of the owner's.
    bool PrivateTargetStorage() const { return privateTargetStorage; }
    void SetPrivateTargetStorage(bool isPrivate);

    Component& AsComponent() override { return *this; }
    void RefreshLinks() override;
    StageList GetStages() const override { return Stages; }
    Ref<TutorialStage> currentStage() const override { return StageAt(Stages, stageIndex); }
    int GetCost() const override { return TotalCost(Stages); }
    ITutorialStageController* Root() override { return TutorialStage::Root(); }
    StageRun& Run() override { return RootRun(); }
    bool IsWeak() const override { return RequireOwner().IsWeak(); }
    void SetWeak(bool weak) override { RequireOwner().SetWeak(weak); }
    std::vector<Action<bool()>>& Conditions() override { return RequireOwner().Conditions(); }
    Component& TargetsKey() override { return privateTargetStorage ? *this : TutorialStage::TargetsKey(); }
    StageTargets& TargetLists() override { return privateTargetStorage ? targets : TutorialStage::TargetLists(); }
    void ResetComplete() override;

    void OnFilled() override { Adopt(Stages); }
    void OnEnable() override;
    void OnDestroy() override;

protected:
    /// Resets the stages if the branch has run before. On the first run, stages that completed beforehand stay so.
    void PrepareRun();

    int stageIndex = -1;

private:
    bool privateTargetStorage = false;

    StageTargets targets;
    bool hasRun = false;
};

}  // namespace Tolvar::SDK
