#pragma once

#include "core/Core.h"
#include "engine/drawing/Camera.h"
#include "engine/math/Rounding.h"

/// Converts depth in front of the camera to sorting order numbers.
namespace Tolvar::SDK::ViewOrder {

/// Returns the direction towards the main camera, scaled so that 0.001 units make one step of the order. Returns zero
/// without a camera.
inline Vec3 Axis() {
    const Ref<Camera> camera = Camera::Main();
    return camera ? camera->GetObject().ForwardAxis() * -1000 : Vec3();
}

inline int Along(Vec3 axis, Vec3 offset) { return RoundToInt(Dot(axis, offset)); }

}  // namespace Tolvar::SDK::ViewOrder
