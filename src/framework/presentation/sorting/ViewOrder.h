#pragma once

#include "core/Core.h"
#include "engine/drawing/Camera.h"
#include "engine/math/Rounding.h"

/// Places before the camera as numbers in the order of drawing.
namespace Tolvar::SDK::ViewOrder {

/// Towards the main camera, and so long that a thousandth of a unit makes one step of the order. Zero without a camera:
/// all have the same order then.
inline Vec3 Axis() {
    const Ref<Camera> camera = Camera::Main();
    return camera ? camera->GetObject().ForwardAxis() * -1000 : Vec3();
}

inline int Along(Vec3 axis, Vec3 offset) { return RoundToInt(Dot(axis, offset)); }

}  // namespace Tolvar::SDK::ViewOrder
