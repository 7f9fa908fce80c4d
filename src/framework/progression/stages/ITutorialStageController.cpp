/*
 * Helpers shared by the controllers for finding, pricing, resetting and owning the stages in a
 * list that the caller holds. Adopt and Link both set ownership, but only Adopt can fill a list.
 * Link expects a list without null entries, while the others accept them.
 */
#include "progression/stages/ITutorialStageController.h"

#include <algorithm>

#include "engine/scene/SceneObject.h"
#include "progression/stages/TutorialStage.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

Ref<TutorialStage> ITutorialStageController::StageAt(const StageList& stages, int index) {
    return index >= 0 && index < std::ssize(stages) ? stages[index] : nullptr;
}

int ITutorialStageController::IndexIn(const StageList& stages, const Ref<TutorialStage>& stage) {
    const auto found = std::ranges::find(stages, stage);
    return stage && found != stages.end() ? static_cast<int>(found - stages.begin()) : -1;
}

int ITutorialStageController::TotalCost(const StageList& stages) {
    int cost = 0;
    for (const Ref<TutorialStage>& stage : stages) cost += stage ? stage->GetCost() : 0;
    return cost;
}

// The index is negative after a jump to a stage that isn't in the list.
void ITutorialStageController::ResetStages(const StageList& stages, int first) {
    // A first of -1 becomes 0 and resets the whole list; one at or past the size resets nothing.
    for (int i = std::max(first, 0); i < std::ssize(stages); ++i) {
        if (stages[i]) stages[i]->ResetComplete();
    }
}

void ITutorialStageController::Adopt(StageList& stages) {
    const SceneObject& object = AsComponent().GetObject();
    // Only the first controller on the object collects, so two controllers there don't both claim
    // the same children.
    if (stages.empty() && object.Find<ITutorialStageController>().Get() == this) {
        for (const SceneObject* child : object.Children()) {
            for (const Ref<TutorialStage>& stage : child->FindAll<TutorialStage>()) stages.push_back(stage);
        }
    }
    for (const Ref<TutorialStage>& stage : stages) {
        if (stage) stage->SetOwner(*this);
    }
}

void ITutorialStageController::Link(const StageList& stages) {
    for (const Ref<TutorialStage>& stage : stages) {
        stage->SetOwner(*this);
        // A nested controller links its own stages in turn, which carries ownership down the tree.
        if (auto* controller = dynamic_cast<ITutorialStageController*>(stage.Get())) controller->RefreshLinks();
    }
}

void ITutorialStageController::LiftRestrictions() {
    GameCamera::Disallow(&AsComponent());
    GameCamera::Unblock(&AsComponent());
}

}  // namespace Tolvar::SDK
