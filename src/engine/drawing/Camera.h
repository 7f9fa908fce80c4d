#pragma once

#include "engine/drawing/DrawList.h"
#include "engine/scene/SceneObject.h"

namespace Engine {

class Texture;

/// Sees a part of the world and draws it into the window or a texture. Screen points count in pixels from the lower
/// left, viewport points in shares of the camera's own part of the screen; z is the depth before the camera.
class Camera final : public Component {
public:
    static void Describe(TypeBuilder<Camera>& type);

    /// The active one with the tag "MainCamera"; none when there is none.
    static Ref<Camera> Main();
    /// The one that is drawing now.
    static Ref<Camera> Current() { return current; }

    // What it sees ---------------------------------------------------------------------------------------------------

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
    /// What is farther along this axis is drawn first; zero: along the view.
    Vec3 SortAxis() const;
    void SetSortAxis(Vec3 axis);

    // Where it draws to ----------------------------------------------------------------------------------------------

    /// Cameras of a lower number are drawn first.
    int Order() const { return order; }
    void SetOrder(int newOrder) { order = newOrder; }
    /// None: the window.
    Ref<Texture> Target() const { return target; }
    void SetTarget(Ref<Texture> texture) { target = texture; }
    /// The part of the target that it fills, in shares.
    Rectangle Viewport() const { return viewport; }
    void SetViewport(const Rectangle& shares) { viewport = shares; }
    /// An overlay leaves below it what the cameras before it have drawn.
    bool IsOverlay() const { return overlay; }
    void SetOverlay(bool isOverlay) { overlay = isOverlay; }
    Color Background() const { return background; }
    void SetBackground(Color color) { background = color; }

    /// Draws once into a texture, in this call, whether the camera is on or not.
    void DrawInto(Texture& texture);
    /// What it sees, in the order of drawing.
    std::span<Drawable* const> Visible() const { return drawList.For(*this); }

    // Spaces ---------------------------------------------------------------------------------------------------------

    /// Its own part of the screen, in pixels.
    Rectangle PixelArea() const { return GetLens().area; }
    Vec2 PixelSize() const { return PixelArea().size; }
    float Aspect() const { return PixelSize().x / PixelSize().y; }
    /// From the world to the camera, which looks along Forward.
    const Matrix4& View() const { return GetLens().view; }
    const Matrix4& Projection() const { return GetLens().projection; }
    const Matrix4& ViewProjection() const { return GetLens().viewProjection; }

    /// Points beside the view convert too.
    Vec3 WorldToViewport(Vec3 point) const;
    Vec3 ViewportToWorld(Vec3 point) const;
    Vec3 WorldToScreen(Vec3 point) const;
    Vec3 ScreenToWorld(Vec3 point) const { return ViewportToWorld(ScreenToViewport(point)); }
    /// From the near plane on.
    Ray ViewportRay(Vec2 point) const;
    Ray ScreenRay(Vec2 point) const;
    /// The point under a screen point in the x-y plane of an object, in the object's space: where on a canvas it lies.
    Vec3 ScreenToPlane(Vec2 point, const SceneObject& plane) const;

private:
    friend class Drawing;

    struct Lens {
        Rectangle area;
        Matrix4 place, view, projection, viewProjection;
    };
    /// What the matrices are made of.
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
