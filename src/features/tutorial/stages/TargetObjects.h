#pragma once

#include "progression/stages/TutorialStage.h"

namespace Tolvar::SDK {

/// Returns the views of the stage's entity targets, in order. Entities that aren't shown are left out.
std::vector<Ref<SceneObject>> TargetViews(TutorialStage& stage);
/// Returns the stage's interface targets that still exist, in order.
std::vector<Ref<SceneObject>> LiveUITargets(TutorialStage& stage);
/// Returns TargetViews followed by LiveUITargets.
std::vector<Ref<SceneObject>> TargetObjects(TutorialStage& stage);
/// Returns the component of the stage's root, which owns pointers and blocks. Throws if the stage has no root.
Component& RootComponent(TutorialStage& stage);

}  // namespace Tolvar::SDK
