#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Engine {
class Camera;
}

namespace Tolvar::SDK::ExCamera {

/// Returns the pointer position as fractions of the screen size.
Vec2 MouseViewport();
/// Returns the ray through the pointer. It runs from the far plane towards the camera, so it hits the farthest object
/// first. A camera with a nearly empty view is permanently widened first.
Ray MouseRay(Camera& camera);
/// Returns the point on the ground that appears at the same screen position as `point`.
Vec3 PointRaycast(const Camera& camera, Vec3 point);

}  // namespace Tolvar::SDK::ExCamera
