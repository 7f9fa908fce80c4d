#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Texture;

/// Renders part of the world into the window or a texture. Screen points are pixels from the lower left; viewport
/// points are fractions of the camera's area. In both, z is the distance in front of the camera.
class Camera final : public Component {
public:
    static void Describe(TypeBuilder<Camera>& type);

    /// Returns the active camera tagged "MainCamera", or none.
    static Ref<Camera> Main();
    /// Returns the camera that is currently rendering.
    static Ref<Camera> Current() { return current; }

    // Projection and culling ------------------------------------------------------------------------------------------

    bool IsOrthographic() const { return orthographic; }
    void SetOrthographic(bool isOrthographic) { orthographic = isOrthographic; }
    /// Half the height of the view in units, when orthographic.
    float Size() const { return size; }
    void SetSize(float newSize) { size = newSize; }
    float FieldOfView() const { return fieldOfView; }
    void SetFieldOfView(float verticalDegrees) { fieldOfView = verticalDegrees; }
    float NearPlane() const { return nearPlane; }
    float FarPlane() const { return farPlane; }
    void SetPlanes(float newNear, float newFar);
    bool Sees(int layer) const { return layerMask >> layer & 1; }
    /// One bit for each layer of scene objects.
    void SetLayerMask(uint32_t mask);
    /// Returns the depth sorting axis; objects farther along it are drawn first. Zero selects the view direction.
    Vec3 SortAxis() const;
    void SetSortAxis(Vec3 axis);

    // Render target ---------------------------------------------------------------------------------------------------

    /// Cameras of a lower number are drawn first.
    int Order() const { return order; }
    void SetOrder(int newOrder) { order = newOrder; }
    /// Returns the target texture; none means the window.
    Ref<Texture> Target() const { return target; }
    void SetTarget(Ref<Texture> texture) { target = texture; }
    /// Returns the part of the target that the camera fills, in fractions of its size.
    Rectangle Viewport() const { return viewport; }
    void SetViewport(const Rectangle& shares) { viewport = shares; }
    /// An overlay camera draws over the output of earlier cameras instead of clearing it.
    bool IsOverlay() const { return overlay; }
    void SetOverlay(bool isOverlay) { overlay = isOverlay; }
    Color Background() const { return background; }
    void SetBackground(Color color) { background = color; }

    /// Renders into `texture` immediately, even if the camera is disabled.
    void DrawInto(Texture& texture);
    /// Returns the visible drawables in drawing order.
    std::span<Drawable* const> Visible() const { return drawList.For(*this); }

    // Coordinate conversions ------------------------------------------------------------------------------------------

    /// Returns the camera's area of the screen, in pixels.
    Rectangle PixelArea() const { return GetLens().area; }
    Vec2 PixelSize() const { return PixelArea().size; }
    float Aspect() const { return PixelSize().x / PixelSize().y; }
    /// Returns the world-to-camera matrix. The camera looks along Forward.
    const Matrix4& View() const { return GetLens().view; }
    const Matrix4& Projection() const { return GetLens().projection; }
    const Matrix4& ViewProjection() const { return GetLens().viewProjection; }

    /// The conversions also work for points outside the view.
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const { return ViewportToWorld(ScreenToViewport(point)); }
    /// Returns the ray through a viewport point, starting at the near plane.
    Ray ViewportRay(Vec2 point) const;
    Ray ScreenRay(Vec2 point) const;
    /// Projects a screen point onto the x-y plane of `plane` and returns it in that object's local space.
    Vec3 ScreenToPlane(Vec2 point, const SceneObject& plane) const;

private:
    friend class Drawing;

    struct Lens {
        Rectangle area;
        Matrix4 place, view, projection, viewProjection;
    };
    /// The inputs from which the matrices were computed.
    struct Setting {
        unsigned placeVersion = 0;
        bool orthographic = false;
        float size = 0, fieldOfView = 0, nearPlane = 0, farPlane = 0;
        Rectangle area;
        bool operator==(const Setting&) const = default;
    };

    const Lens& GetLens() const;
    Vec3 ScreenToViewport(Vec3 point) const;
    void Draw();

    static inline Ref<Camera> current;

    bool orthographic = true;
    float size = 5, fieldOfView = 60, nearPlane = 0.3f, farPlane = 500;
    uint32_t layerMask = ~0u;
    Vec3 sortAxis;
    int order = 0;
    Ref<Texture> target;
    Rectangle viewport{{0, 0}, {1, 1}};
    bool overlay = false;
    Color background = Black;

    mutable Setting lensSetting;
    mutable Lens lens;
    mutable DrawList drawList;
};

}  // namespace Engine
