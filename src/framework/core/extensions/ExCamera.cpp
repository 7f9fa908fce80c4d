/*
 * Converts pointer and viewport positions into rays that run back from the far plane, and projects
 * points forwards onto planes.
 */
#include "core/extensions/ExCamera.h"

#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

namespace Tolvar::SDK {

Vec2 ExCamera::MouseViewport() {
    const Vec2 pointer = Input::Position(), screen = Screen::Size();
    return {pointer.x / screen.x, pointer.y / screen.y};
}

Ray ExCamera::MouseRay(Camera& camera) {
    constexpr float LeastSize = 0.1f, UsualSize = 3;
    // Widening comes first so that the origin and the direction both use the new view.
    if (camera.Size() < LeastSize) camera.SetSize(UsualSize);
    const Vec2 pointer = Input::Position();
    return {camera.ScreenToWorld({pointer.x, pointer.y, camera.FarPlane()}), -camera.ScreenRay(pointer).direction};
}

Ray ExCamera::ViewportPointToRayEx(const Camera& camera, Vec2 point) {
    // The direction ignores the point, so it matches the line of sight only without perspective.
    return {camera.ViewportToWorld({point.x, point.y, camera.FarPlane()}), -camera.GetObject().ForwardAxis()};
}

Vec3 ExCamera::PointRaycast(const Camera& camera, Vec3 point, const Plane& plane) {
    const Ray sight{point, camera.GetObject().ForwardAxis()};
    float distance = 0;
    // A miss returns the point unchanged, which the caller can't tell from a hit.
    return MeetPlane(sight, plane.point, plane.normal, distance) ? sight.At(distance) : point;
}

}  // namespace Tolvar::SDK
