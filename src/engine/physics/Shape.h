#pragma once

#include <optional>

#include "engine/scene/SceneObject.h"

namespace Engine {

/// A collider for rays and contacts. It is defined in its object's local space and scales with it.
class Shape : public Component {
public:
    static void Describe(TypeBuilder<Shape>& type);

    Vec3 Center() const { return center; }
    void SetCenter(Vec3 newCenter) { center = newCenter; }
    /// A trigger is an area that others may enter: see Contacts.
    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool isTrigger) { trigger = isTrigger; }

    Bounds WorldBounds() const;
    /// Returns the point of the shape nearest to `point`, or `point` itself if it is inside.
    Vec3 ClosestPoint(Vec3 point) const;
    bool Contains(Vec3 point) const { return ClosestPoint(point) == point; }
    /// Returns the distance at which a normalised ray enters the shape, or 0 if it starts inside.
    std::optional<float> Meet(const Ray& ray) const;

private:
    // These three work in local space, relative to the shape's centre.
    virtual Vec3 Extent() const = 0;
    virtual Vec3 Closest(Vec3 point) const = 0;
    /// The ray begins outside; its direction may have any length.
    virtual std::optional<float> Enter(const Ray& ray) const = 0;

    Vec3 center;
    bool trigger = false;
};

class BoxShape final : public Shape {
public:
    static void Describe(TypeBuilder<BoxShape>& type);

    Vec3 Size() const { return size; }
    void SetSize(Vec3 newSize) { size = newSize; }

private:
    Vec3 Extent() const override { return size; }
    Vec3 Closest(Vec3 point) const override;
    std::optional<float> Enter(const Ray& ray) const override;

    Vec3 size{1, 1, 1};
};

class SphereShape final : public Shape {
public:
    static void Describe(TypeBuilder<SphereShape>& type);

    float Radius() const { return radius; }
    void SetRadius(float newRadius) { radius = newRadius; }

private:
    Vec3 Extent() const override { return Vec3{2, 2, 2} * radius; }
    Vec3 Closest(Vec3 point) const override;
    std::optional<float> Enter(const Ray& ray) const override;

    float radius = 0.5f;
};

/// A capsule along the local y axis.
class CapsuleShape final : public Shape {
public:
    static void Describe(TypeBuilder<CapsuleShape>& type);

    float Radius() const { return radius; }
    void SetRadius(float newRadius) { radius = newRadius; }
    /// Returns the height including both caps, which is effectively at least twice the radius.
    float Height() const { return height; }
    void SetHeight(float newHeight) { height = newHeight; }

private:
    float HalfSpine() const { return std::max(height / 2 - radius, 0.0f); }
    Vec3 Extent() const override { return {radius * 2, std::max(height, radius * 2), radius * 2}; }
    Vec3 Closest(Vec3 point) const override;
    std::optional<float> Enter(const Ray& ray) const override;

    float radius = 0.5f, height = 2;
};

}  // namespace Engine
