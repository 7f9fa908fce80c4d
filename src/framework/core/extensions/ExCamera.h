#pragma once

#include "core/Core.h"
#include "engine/math/Math.h"

namespace Engine {
class Camera;
}

namespace Tolvar::SDK::ExCamera {

/// Where the pointer is, in shares of the screen.
Vec2 MouseViewport();
/// The ray through the pointer. It runs from the far plane towards the camera: what it meets first is what lies
/// farthest behind. A camera that shows next to nothing is opened first, for good.
Ray MouseRay(Camera& camera);
/// The place on the ground that the camera shows where it shows the point.
Vec3 PointRaycast(const Camera& camera, Vec3 point);

}  // namespace Tolvar::SDK::ExCamera
