#pragma once

#include "progression/stages/TutorialBranch.h"

namespace Tolvar::SDK {

/// Runs its stages, usually linear branches, side by side. It completes when all of them have, or any one of them.
class TutorialParallel : public TutorialBranch {
public:
    static void Describe(TypeBuilder<TutorialParallel>& type);

    bool AnyIsFine = false;

    Ref<TutorialStage> currentStage() const override { return nullptr; }
    void StateChange(const Ref<TutorialStage>&) override {}
    void TryContinue() override;

protected:
    void Begin() override;
    /// Ends the stages that haven't completed. Those that have only lose their subscriptions and input restrictions.
    void End() override;
};

}  // namespace Tolvar::SDK
