/*
 * Converts a touch from screen pixels into an object's own plane. The main camera serves only
 * objects outside a canvas; without a camera the result is a default Vec2.
 */
#include "engine/input/PointerEvent.h"

#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"

namespace Engine {

Vec2 PointerEvent::PositionOn(const SceneObject& object) const {
    const Ref<Canvas> canvas = Canvas::Around(object);
    const Ref<Camera> camera = canvas ? canvas->GetCamera() : Camera::Main();
    if (!camera) return {};
    const Vec3 point = camera->ScreenToPlane(position, object);
    return {point.x, point.y};
}

}  // namespace Engine
