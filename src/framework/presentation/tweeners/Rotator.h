#pragma once

#include "core/Core.h"
#include "engine/scene/Component.h"

namespace Tolvar::SDK {

/// Turns its object like a wheel.
class Rotator final : public Component {
public:
    static void Describe(TypeBuilder<Rotator>& type);

    void OnUpdate() override;

    float RotationSpeed = 15;  // degrees a second
};

/// Turns its object about all of its axes.
class Rotator3D final : public Component {
public:
    static void Describe(TypeBuilder<Rotator3D>& type);

    void OnUpdate() override;

    Vec3 RotationSpeed{0, 0, 15};  // degrees a second
};

}  // namespace Tolvar::SDK
