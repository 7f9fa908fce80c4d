#pragma once

#include "engine/scene/Component.h"

namespace Tolvar::SDK {
class UnitPathMono;
}

namespace Game {

using namespace Engine;

/// Lets its unit stroll: along a path, or about the place where it stands.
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
