/*
 * Computes the camera's matrices, converts points between world, viewport and screen, and draws
 * the visible drawables in one pass. Drawing and conversions share the result of GetLens, which
 * compares its inputs with those of the previous call, so setters for the projection need not
 * invalidate anything. The layer mask and the sorting axis are not among those inputs, so their
 * setters ask for a new sort instead.
 */
#include "engine/drawing/Camera.h"

#include "engine/drawing/Drawable.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/Texture.h"
#include "engine/input/Screen.h"
#include "engine/log/Log.h"

namespace Engine {

void Camera::Describe(TypeBuilder<Camera>& type) {
    type.Name("Camera")
        .Base<Component>()
        .Field("orthographic", &Camera::orthographic)
        .Field("size", &Camera::size)
        .Field("fieldOfView", &Camera::fieldOfView)
        .Field("nearPlane", &Camera::nearPlane)
        .Field("farPlane", &Camera::farPlane)
        .Field("layerMask", &Camera::layerMask)
        .Field("sortAxis", &Camera::sortAxis)
        .Field("order", &Camera::order)
        .Field("target", &Camera::target)
        .Field("viewport", &Camera::viewport)
        .Field("overlay", &Camera::overlay)
        .Field("background", &Camera::background);
}

Ref<Camera> Camera::Main() {
    // With several matching cameras, the first in the order of Living() is returned.
    for (Component* camera : Type::Of<Camera>().Living()) {
        if (camera->IsActiveAndEnabled() && camera->GetObject().Tag() == "MainCamera")
            return static_cast<Camera*>(camera);
    }
    return nullptr;
}

void Camera::SetPlanes(float newNear, float newFar) {
    nearPlane = newNear;
    farPlane = newFar;
}

void Camera::SetLayerMask(uint32_t mask) {
    layerMask = mask;
    // The draw list compares only change counters and the view-projection matrix, so it can't
    // notice a new mask by itself.
    Sortable::SortAnew();
}

Vec3 Camera::SortAxis() const { return sortAxis == Vec3{} ? GetObject().ForwardAxis() : sortAxis; }

void Camera::SetSortAxis(Vec3 axis) {
    // Setting the same axis again, for example in each frame, costs no new sort.
    if (sortAxis == axis) return;
    sortAxis = axis;
    Sortable::SortAnew();
}

// Drawing -------------------------------------------------------------------------------------------------------------

void Camera::Draw() {
    const std::span<Drawable* const> visible = Visible();
    // A nonzero id with a null target means that the texture is gone. Without this check the
    // camera would draw into the window instead.
    if (!Gpu::Handle::HasCard() || (target.Id() != 0 && !target)) return;
    // The outer camera is remembered because a drawable may make another camera draw while this
    // one is still drawing.
    const Ref<Camera> outer = std::exchange(current, this);
    {
        Gpu::Pass pass({.view = ViewProjection(),
                        .target = target ? &target->Picture() : nullptr,
                        .area = PixelArea(),
                        .clear = overlay ? std::optional<Color>() : background,
                        .values = Drawing::Globals().ForCard()});
        for (Drawable* drawable : visible) Guard(drawable, [&] { drawable->Draw(pass, *this); });
    }
    current = outer;
}

void Camera::DrawInto(Texture& texture) {
    // GetLens measures the target, so the aspect follows this texture during the draw and the
    // usual target afterwards.
    const Ref<Texture> usual = std::exchange(target, &texture);
    Guard(this, [&] { Draw(); });
    target = usual;
}

// Spaces --------------------------------------------------------------------------------------------------------------

const Camera::Lens& Camera::GetLens() const {
    const Vec2 pixels = target ? target->Picture().Area().size : Screen::Size();
    // The place version stands in for position and rotation, so that neither has to be compared.
    const Setting now{GetObject().PlaceVersion(),
                      orthographic,
                      size,
                      fieldOfView,
                      nearPlane,
                      farPlane,
                      {viewport.position * pixels, viewport.size * pixels}};
    if (now == lensSetting) return lens;
    lensSetting = now;
    lens.area = now.area;
    // The scale is fixed at 1, so a scaled object doesn't stretch the view.
    lens.place = Matrix4::Placement(GetObject().Position(), GetObject().Rotation(), {1, 1, 1});
    lens.view = lens.place.Inverse();
    const float aspect = now.area.size.x / now.area.size.y;
    // Size is half the height, so half the width is size * aspect: size 5 in an area of 1600 by
    // 800 pixels shows 20 by 10 units.
    lens.projection = orthographic
                          ? Matrix4::Orthographic(-size * aspect, size * aspect, -size, size, nearPlane, farPlane)
                          : Matrix4::Perspective(fieldOfView, aspect, nearPlane, farPlane);
    lens.viewProjection = lens.projection * lens.view;
    return lens;
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    // Projected coordinates run from -1 to 1 across the view and are mapped to 0 to 1. The z comes
    // from the view matrix instead, which keeps it a distance in units.
    const Vec3 projected = ViewProjection().Project(point);
    return {(projected.x + 1) / 2, (projected.y + 1) / 2, View().Point(point).z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
    const auto& [area, place, view, projection, viewProjection] = GetLens();
    // How wide the view is at that depth: an orthographic one is equally wide everywhere.
    const float width = projection.m[11] * point.z + projection.m[15];
    // Undoes the projection on each axis, then goes from camera to world space. With an
    // orthographic size of 5 and an aspect of 2, m[0] is 0.1, so x = 1 lands 10 units to the
    // right.
    return place.Point(
        {(point.x * 2 - 1) * width / projection.m[0], (point.y * 2 - 1) * width / projection.m[5], point.z});
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec3 share = WorldToViewport(point);
    // In an area that starts at pixel 960 and is 960 wide, a share of 0.5 becomes pixel 1440.
    // ScreenToViewport does the reverse.
    const Vec2 pixel = PixelArea().position + Vec2{share.x, share.y} * PixelSize();
    return {pixel.x, pixel.y, share.z};
}

Vec3 Camera::ScreenToViewport(Vec3 point) const {
    const Rectangle& area = GetLens().area;
    return {(point.x - area.Left()) / area.size.x, (point.y - area.Bottom()) / area.size.y, point.z};
}

Ray Camera::ViewportRay(Vec2 point) const {
    const Vec3 origin = ViewportToWorld({point.x, point.y, nearPlane});
    // Two points one unit of depth apart give the direction, which suits both projections:
    // parallel rays when orthographic, spreading ones in perspective.
    return {origin, (ViewportToWorld({point.x, point.y, nearPlane + 1}) - origin).Normalized()};
}

Ray Camera::ScreenRay(Vec2 point) const {
    const Vec3 share = ScreenToViewport({point.x, point.y, 0});
    return ViewportRay({share.x, share.y});
}

Vec3 Camera::ScreenToPlane(Vec2 point, const SceneObject& plane) const {
    const Ray ray = ScreenRay(point);
    // In the object's local space the plane passes through the origin and faces along Forward,
    // which keeps the intersection simple.
    const Matrix4 toPlane = plane.ToLocal();
    const Ray inPlane{toPlane.Point(ray.origin), toPlane.Direction(ray.direction)};
    float distance = 0;
    MeetPlane(inPlane, {}, Forward, distance);
    const Vec3 hit = inPlane.At(distance);
    // Points on the plane have z = 0, so any rounding error left in z is dropped.
    return {hit.x, hit.y, 0};
}

}  // namespace Engine
