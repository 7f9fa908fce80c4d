#pragma once

#include "engine/scene/Component.h"

namespace Engine {
class SpriteView;
}

namespace Game {

using namespace Engine;

class AnimalData;

/// An animal that strolls about its place: a few steps, a rest, a few steps.
class Wanderer final : public Component {
public:
    static void Describe(TypeBuilder<Wanderer>& type);

    void OnEnable() override;

private:
    Routine<> Stroll();
    Routine<> WalkTo(Vec3 goal);

    Ref<AnimalData> kind;
    Ref<SpriteView> view;
    Vec3 home;
};

}  // namespace Game
