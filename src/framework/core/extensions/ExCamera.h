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
/// Returns the ray from the far plane at a viewport point, along the camera's backward axis.
Ray ViewportPointToRayEx(const Camera& camera, Vec2 point);

struct Plane {
    Vec3 point, normal;
};
inline constexpr Plane GroundPlane{{}, Up};
/// Projects `point` onto the plane along the camera's viewing axis.
Vec3 PointRaycast(const Camera& camera, Vec3 point, const Plane& plane = GroundPlane);

}  // namespace Tolvar::SDK::ExCamera
