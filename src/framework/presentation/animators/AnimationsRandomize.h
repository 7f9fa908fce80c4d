#pragma once

#include <vector>

#include "core/Core.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

namespace Engine {
class ClipPlayer;
class StateAnimator;
}  // namespace Engine

namespace Tolvar::SDK {

/// Lets animations begin at different places and run at different speeds, so that neighbours don't move in step.
class AnimationsRandomize final : public Component {
public:
    static void Describe(TypeBuilder<AnimationsRandomize>& type);

    void OnCreate() override;
    void OnEnable() override;

private:
    Vec2 speedRange{1, 1};
    std::vector<Ref<StateAnimator>> animators;  // none of either in the file: all on the object and below
    std::vector<Ref<ClipPlayer>> players;
};

}  // namespace Tolvar::SDK
