#pragma once

#include <vector>

#include "engine/scene/SceneObject.h"

namespace Engine {
class Template;
}

namespace Game {

using namespace Engine;

class Ground;

/// Scatters trees over the ground's margin, around the town.
class Woods final : public Component {
public:
    static void Describe(TypeBuilder<Woods>& type);

    void OnCreate() override;

private:
    Ref<Ground> ground;
    std::vector<Ref<Template>> plants;
    float density = 0.2f;  // The average number of plants per cell.
};

}  // namespace Game
