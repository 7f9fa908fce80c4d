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

/// Randomises the start time and speed of animations, so that neighbouring objects don't move in sync.
class AnimationsRandomize final : public Component {
public:
    static void Describe(TypeBuilder<AnimationsRandomize>& type);

    void OnCreate() override;
    void OnEnable() override;

private:
    Vec2 speedRange{1, 1};
    std::vector<Ref<StateAnimator>> animators;  // if both lists are empty, all on this object and below are used
    std::vector<Ref<ClipPlayer>> players;
};

}  // namespace Tolvar::SDK
