#pragma once

#include "engine/scene/SceneObject.h"

namespace Engine {

/// Sees a part of the world and draws it into the window or a texture. Screen points count in pixels from the lower
/// left, with the depth before the camera as z.
class Camera final : public Component {
public:
    static void Describe(TypeBuilder<Camera>& type);

    /// The first active one with the tag "MainCamera"; none when there is none.
    static Ref<Camera> Main();
    /// The one that is drawing now.
    static Ref<Camera> Current();

    bool IsOrthographic() const { return orthographic; }
    void SetOrthographic(bool isOrthographic) { orthographic = isOrthographic; }
    /// Half the height of the view in units, when orthographic.
    float Size() const { return size; }
    void SetSize(float newSize) { size = newSize; }
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float verticalDegrees) { fieldOfView = verticalDegrees; }
    float NearPlane() const { return nearPlane; }
    float FarPlane() const { return farPlane; }
    Vec2 PixelSize() const;
    float Aspect() const { return PixelSize().x / PixelSize().y; }
    /// Cameras of a lower number are drawn first.
    int Order() const { return order; }
    bool Sees(int layer) const { return layerMask >> layer & 1; }

    Matrix4 View() const;
    Matrix4 Projection() const;

    /// Points beside the view convert too.
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const;
    Vec3 WorldToViewport(Vec3 point) const;
    Ray ScreenRay(Vec2 point) const;
    Ray ViewportRay(Vec2 point) const;

private:
    bool orthographic = true;
    float size = 5, fieldOfView = 60, nearPlane = 0.3f, farPlane = 500;
    int order = 0;
    uint32_t layerMask = ~0u;
};

}  // namespace Engine
