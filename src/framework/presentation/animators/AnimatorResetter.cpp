/*
 * Puts an animator back to its rest values when its object is enabled after having been disabled.
 * OnDisable sets a flag that the next OnEnable consumes, so the first enabling changes nothing.
 */
#include "presentation/animators/AnimatorResetter.h"

#include "engine/animation/StateAnimator.h"
#include "engine/scene/SceneObject.h"

namespace Tolvar::SDK {

void AnimatorResetter::Describe(TypeBuilder<AnimatorResetter>& type) {
    type.Name("Tolvar.SDK.AnimatorResetter")
        .Base<Component>()
        .Field("Animator", &AnimatorResetter::animator)
        .Field("resetToDefaultState", &AnimatorResetter::resetToDefaultState)
        .Field("defaultStates", &AnimatorResetter::defaultStates);
}

void AnimatorResetter::OnCreate() {
    if (!animator) animator = GetObject().FindBelow<StateAnimator>();
    if (animator) animator->SetKeepsState(true);
}

void AnimatorResetter::OnEnable() {
    // The flag is cleared even if there is no animator.
    if (!std::exchange(requireRestore, false) || !animator) return;
    animator->ShowRest();
    if (!resetToDefaultState) return;
    // The position in the list is the layer: the first state plays on layer 0, the second on layer
    // 1, each from its beginning.
    for (int layer = 0; const std::string& state : defaultStates) animator->Play(state, layer++, 0.0f);
}

}  // namespace Tolvar::SDK
