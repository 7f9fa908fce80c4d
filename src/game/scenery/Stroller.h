#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class UnitPathMono;
}

namespace Game {

using namespace Engine;

/// Makes its `Unit` wander along a path, or around its starting position if no path is set.
class Stroller final : public Component {
public:
    static void Describe(TypeBuilder<Stroller>& type);

    void OnCreate() override;
    void OnEnable() override;

private:
    Routine<> SetOut();

    Ref<Tolvar::SDK::UnitPathMono> path;
    Vec2 area{3, 3};
    Vec3 home;
};

}  // namespace Game
