#include "progression/stages/TutorialBranch.h"

#include <algorithm>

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
    const bool isInside = position >= 0 && position < std::ssize(Stages);
    Stages.insert(isInside ? Stages.begin() + position : Stages.end(), &stage);
    return stage;
}

void TutorialBranch::RemoveStage(int position) {
    if (position < 0 || position >= std::ssize(Stages)) return;
    const Ref<TutorialStage> stage = Stages[position];
    Stages.erase(Stages.begin() + position);
    if (stage) stage->Destroy();
}

void TutorialBranch::SetPrivateTargetStorage(bool isPrivate) {
    if (std::exchange(privateTargetStorage, isPrivate) != isPrivate) targets = {};
}

void TutorialBranch::RefreshLinks() {
    for (auto i = std::ssize(Stages); i-- > 0;) {
        if (Stages[i]) continue;
        Log::Warning("Removing NULL stage for {} at position {}", name(), i);
        Stages.erase(Stages.begin() + i);
    }
    Link(Stages);
}

Ref<TutorialStage> TutorialBranch::currentStage() const {
    return stageIndex >= 0 && stageIndex < std::ssize(Stages) ? Stages[stageIndex] : nullptr;
}

int TutorialBranch::GetCost() const {
    int cost = 0;
    for (const Ref<TutorialStage>& stage : Stages) cost += stage ? stage->GetCost() : 0;
    return cost;
}

void TutorialBranch::ResetComplete() {
    TutorialStage::ResetComplete();
    ResetStages();
}

void TutorialBranch::OnEnable() {
    RefreshLinks();
    targets = {};
}

void TutorialBranch::OnDestroy() {
    TutorialStage::OnDestroy();
    LiftRestrictions();
}

int TutorialBranch::IndexOf(const Ref<TutorialStage>& stage) const {
    const auto found = std::ranges::find(Stages, stage);
    return stage && found != Stages.end() ? static_cast<int>(found - Stages.begin()) : -1;
}

void TutorialBranch::ResetStages(int first) {
    for (int i = first; i < std::ssize(Stages); ++i) {
        if (Stages[i]) Stages[i]->ResetComplete();
    }
}

void TutorialBranch::PrepareRun() {
    if (std::exchange(hasRun, true)) ResetStages();
}

}  // namespace Tolvar::SDK
