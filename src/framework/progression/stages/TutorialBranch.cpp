/*
 * Maintains the ordered stage list of a branch. AddStage creates a stage on the branch's own
 * object and sets its owner before listing it, so the stage can report completion. RefreshLinks
 * runs on enable, dropping null entries before it links the rest.
 */
#include "progression/stages/TutorialBranch.h"

#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void TutorialBranch::Describe(TypeBuilder<TutorialBranch>& type) {
    type.Base<TutorialAction>()
        .Field("Stages", &TutorialBranch::Stages)
        .Field("privateTargetStorage", &TutorialBranch::privateTargetStorage);
}

TutorialStage& TutorialBranch::AddStage(const Type& type, int position) {
    auto& stage = static_cast<TutorialStage&>(GetObject().Add(type));
    stage.SetOwner(*this);
    // With three stages, position 1 inserts before the second, while -1 and 3 both append.
    const bool isInside = position >= 0 && position < std::ssize(Stages);
    Stages.insert(isInside ? Stages.begin() + position : Stages.end(), &stage);
    return stage;
}

void TutorialBranch::RemoveStage(int position) {
    if (position < 0 || position >= std::ssize(Stages)) return;
    const Ref<TutorialStage> stage = Stages[position];
    // The stage leaves the list before it is destroyed, so code that runs during Destroy no longer
    // finds it there.
    Stages.erase(Stages.begin() + position);
    if (stage) stage->Destroy();
}

void TutorialBranch::SetPrivateTargetStorage(bool isPrivate) {
    if (std::exchange(privateTargetStorage, isPrivate) != isPrivate) targets = {};
}

void TutorialBranch::RefreshLinks() {
    // Going backwards keeps the positions still to be visited valid after an erase.
    for (auto i = std::ssize(Stages); i-- > 0;) {
        if (Stages[i]) continue;
        Log::Warning("Removing NULL stage for {} at position {}", name(), i);
        Stages.erase(Stages.begin() + i);
    }
    Link(Stages);
}

void TutorialBranch::ResetComplete() {
    TutorialStage::ResetComplete();
    ResetStages(Stages);
}

void TutorialBranch::OnEnable() {
    RefreshLinks();
    targets = {};
}

void TutorialBranch::OnDestroy() {
    TutorialStage::OnDestroy();
    LiftRestrictions();
}

void TutorialBranch::PrepareRun() {
    if (std::exchange(hasRun, true)) ResetStages(Stages);
}

}  // namespace Tolvar::SDK
