/*
 * Turns a stage's targets and root into plain objects that other stages can use without testing
 * for null.
 */
#include "tutorial/stages/TargetObjects.h"

#include <stdexcept>

#include "engine/scene/SceneObject.h"
#include "entities/base/EntityBase.h"

namespace Tolvar::SDK {

std::vector<Ref<SceneObject>> TargetViews(TutorialStage& stage) {
    std::vector<Ref<SceneObject>> views;
    for (const Ref<EntityBase>& entity : stage.GetTargets()) {
        // An entity without a view adds no entry, so an index here needn't match the index in
        // GetTargets.
        if (const Ref<SceneObject> view = entity->ViewGameObject()) views.push_back(view);
    }
    return views;
}

std::vector<Ref<SceneObject>> LiveUITargets(TutorialStage& stage) {
    std::vector<Ref<SceneObject>> objects = stage.UITargets();
    // This filters a copy. The stage's own list keeps its dead entries, and callers may change
    // that list while they walk the result.
    std::erase_if(objects, [](const Ref<SceneObject>& object) { return !object; });
    return objects;
}

std::vector<Ref<SceneObject>> TargetObjects(TutorialStage& stage) {
    std::vector<Ref<SceneObject>> objects = TargetViews(stage);
    for (const Ref<SceneObject>& object : LiveUITargets(stage)) objects.push_back(object);
    return objects;
}

Component& RootComponent(TutorialStage& stage) {
    ITutorialStageController* root = stage.Root();
    if (root == nullptr) throw std::logic_error("The stage on " + stage.Name() + " has no root");
    return root->AsComponent();
}

}  // namespace Tolvar::SDK
