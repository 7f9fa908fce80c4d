/*
 * Relays a state change, a bool or a trigger to a configured list of animators. Each method goes
 * through the list in order and passes its arguments on unchanged, so nothing is remembered
 * between calls.
 */
#include "presentation/animators/AnimationInAnimation.h"

#include "engine/animation/StateAnimator.h"

namespace Tolvar::SDK {

void AnimationInAnimation::Describe(TypeBuilder<AnimationInAnimation>& type) {
    // SetBool is not among the operations; unlike the two listed here, it takes a second argument.
    type.Name("Tolvar.SDK.AnimationInAnimation")
        .Base<Component>()
        .Field("animators", &AnimationInAnimation::animators)
        .Operation("SwitchAnimation", &AnimationInAnimation::SwitchAnimation)
        .Operation("SetTrigger", &AnimationInAnimation::SetTrigger);
}

void AnimationInAnimation::SwitchAnimation(const std::string& state) {
    // An empty entry is skipped, so the animators after it still get the command.
    for (const Ref<StateAnimator>& animator : animators)
        if (animator) animator->Play(state);
}

void AnimationInAnimation::SetBool(const std::string& parameter, bool value) {
    for (const Ref<StateAnimator>& animator : animators)
        if (animator) animator->SetBool(parameter, value);
}

void AnimationInAnimation::SetTrigger(const std::string& parameter) {
    for (const Ref<StateAnimator>& animator : animators)
        if (animator) animator->SetTrigger(parameter);
}

}  // namespace Tolvar::SDK
