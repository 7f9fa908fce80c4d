#include "progression/stages/ITutorialStageController.h"

#include "engine/scene/SceneObject.h"
#include "progression/stages/TutorialStage.h"
#include "world/camera/GameCamera.h"

namespace Tolvar::SDK {

void ITutorialStageController::Adopt(StageList& stages) {
    const SceneObject& object = AsComponent().GetObject();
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
        if (auto* controller = dynamic_cast<ITutorialStageController*>(stage.Get())) controller->RefreshLinks();
    }
}

void ITutorialStageController::LiftRestrictions() {
    GameCamera::Disallow(&AsComponent());
    GameCamera::Unblock(&AsComponent());
}

}  // namespace Tolvar::SDK
