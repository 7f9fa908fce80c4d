#pragma once

#include "engine/scene/Component.h"

namespace Game {

using namespace Engine;

/// An animal that strolls about its place: a few steps, a rest, a few steps.
class Wanderer final : public Component {
public:
    static void Describe(TypeBuilder<Wanderer>& type);

    void OnEnable() override;

private:
    Routine<> Stroll();
    Routine<> WalkTo(Vec3 goal);

    float reach = 1.5f, speed = 0.6f;
    Vec3 home;
};

}  // namespace Game
