/*
 * Declares a component whose methods share one list of animators and send the same name to each of
 * them.
 */
#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// Passes one command on to several animators.
class AnimationInAnimation final : public Component {
public:
    static void Describe(TypeBuilder<AnimationInAnimation>& type);

    void SwitchAnimation(const std::string& state);
    void SetBool(const std::string& parameter, bool value);
    void SetTrigger(const std::string& parameter);

private:
    // May contain empty entries; if the list is empty, the methods do nothing.
    std::vector<Ref<StateAnimator>> animators;
};

}  // namespace Tolvar::SDK
