#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// Restores the values that an animator has changed whenever its object is enabled again.
class AnimatorResetter final : public Component {
public:
    static void Describe(TypeBuilder<AnimatorResetter>& type);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { requireRestore = true; }

private:
    Ref<StateAnimator> animator;  // defaults to the first on this object or below
    bool resetToDefaultState = false;
    std::vector<std::string> defaultStates;  // one for each layer

    bool requireRestore = false;
};

}  // namespace Tolvar::SDK
