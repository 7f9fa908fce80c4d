#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace Engine {
class Template;
}

namespace Game {

using namespace Engine;

class Ground;

/// Lets trees grow around the town, on the margin of the ground.
class Woods final : public Component {
public:
    static void Describe(TypeBuilder<Woods>& type);

    void OnCreate() override;

private:
    Ref<Ground> ground;
    std::vector<Ref<Template>> plants;
    float density = 0.2f;  // how many there are on a cell
};

}  // namespace Game
