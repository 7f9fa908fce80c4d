#pragma once

#include <string>
#include <vector>

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Engine {
class StateAnimator;
}

namespace Tolvar::SDK {

/// Puts what an animator has changed back to how it was, whenever its object comes back.
class AnimatorResetter final : public Component {
public:
    static void Describe(TypeBuilder<AnimatorResetter>& type);

    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { requireRestore = true; }

private:
    Ref<StateAnimator> animator;  // none: the first one on the object or below
    bool resetToDefaultState = false;
    std::vector<std::string> defaultStates;  // one for each layer

    bool requireRestore = false;
};

}  // namespace Tolvar::SDK
