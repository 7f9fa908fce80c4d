/*
 * Computes nearest points and ray entries for boxes, spheres and capsules. The base class converts
 * points and rays to local space relative to the shape's centre, and the subclasses solve the
 * problem there through Closest and Enter. Spheres and capsules share the helpers below, since a
 * capsule is handled as a sphere whose middle slides along a segment.
 */
#include "engine/physics/Shape.h"

namespace Engine {

namespace {

Vec3 ClosestInSphere(Vec3 point, Vec3 middle, float radius) {
    const Vec3 away = point - middle;
    const float distance = away.Length();
    return distance <= radius ? point : middle + away * (radius / distance);
}

// Where `a t² + 2 b t + c` first becomes 0, at or after the ray's origin.
std::optional<float> FirstRoot(float a, float b, float c) {
    // The middle coefficient is 2b, which removes the usual factors of 2 and 4. For a ray that
    // starts 5 from the middle of a sphere of radius 1 and points at it, a = 1, b = -5 and c = 24,
    // so `rest` is 1 and the root is 4.
    const float rest = b * b - a * c;
    // `a` is 0 if the direction is zero or, for a capsule's cylinder, parallel to its axis.
    if (a <= 0 || rest < 0) return std::nullopt;
    const float root = (-b - std::sqrt(rest)) / a;
    return root >= 0 ? std::optional(root) : std::nullopt;
}

std::optional<float> EnterSphere(const Ray& ray, Vec3 middle, float radius) {
    const Vec3 from = ray.origin - middle;
    return FirstRoot(ray.direction.SquaredLength(), Dot(from, ray.direction), from.SquaredLength() - radius * radius);
}

}  // namespace

void Shape::Describe(TypeBuilder<Shape>& type) {
    type.Base<Component>().Field("center", &Shape::center).Field("trigger", &Shape::trigger);
}
void BoxShape::Describe(TypeBuilder<BoxShape>& type) {
    type.Name("BoxShape").Base<Shape>().Field("size", &BoxShape::size);
}
void SphereShape::Describe(TypeBuilder<SphereShape>& type) {
    type.Name("SphereShape").Base<Shape>().Field("radius", &SphereShape::radius);
}
void CapsuleShape::Describe(TypeBuilder<CapsuleShape>& type) {
    type.Name("CapsuleShape")
        .Base<Shape>()
        .Field("radius", &CapsuleShape::radius)
        .Field("height", &CapsuleShape::height);
}

Bounds Shape::WorldBounds() const { return Bounds{center, Extent()}.Through(GetObject().ToWorld()); }

Vec3 Shape::ClosestPoint(Vec3 point) const {
    const Vec3 local = GetObject().ToLocal().Point(point) - center, closest = Closest(local);
    // An inside point is returned untouched, because a trip through both matrices could round it
    // and Contains compares exactly.
    return closest == local ? point : GetObject().ToWorld().Point(closest + center);
}

std::optional<float> Shape::Meet(const Ray& ray) const {
    const Matrix4 toLocal = GetObject().ToLocal();
    // The local direction isn't normalised again, so the result stays a world distance. In an
    // object scaled by 2, a unit direction becomes 0.5 long, and a local gap of 3 gives 3 / 0.5 =
    // 6.
    const Ray local{toLocal.Point(ray.origin) - center, toLocal.Direction(ray.direction)};
    return Closest(local.origin) == local.origin ? 0 : Enter(local);
}

Vec3 BoxShape::Closest(Vec3 point) const {
    const Vec3 half = size * 0.5f;
    return {Clamp(point.x, -half.x, half.x), Clamp(point.y, -half.y, half.y), Clamp(point.z, -half.z, half.z)};
}

std::optional<float> BoxShape::Enter(const Ray& ray) const {
    const float origins[] = {ray.origin.x, ray.origin.y, ray.origin.z};
    const float directions[] = {ray.direction.x, ray.direction.y, ray.direction.z};
    const float halves[] = {size.x / 2, size.y / 2, size.z / 2};
    // The ray is inside the box where its intervals for the three axes overlap. Starting `enter`
    // at 0 rules out boxes behind the origin, whose `leave` is negative.
    float enter = 0, leave = std::numeric_limits<float>::infinity();
    for (int axis = 0; axis < 3; ++axis) {
        // A ray parallel to these two faces never crosses them, so it misses unless it already
        // runs between them. This also avoids dividing by 0.
        if (directions[axis] == 0) {
            if (std::abs(origins[axis]) > halves[axis]) return std::nullopt;
            continue;
        }
        // From -3 in direction 1 with a half size of 0.5, `middle` is 3 and `reach` 0.5: the ray
        // is between the faces from 2.5 to 3.5.
        const float middle = -origins[axis] / directions[axis], reach = halves[axis] / std::abs(directions[axis]);
        enter = std::max(enter, middle - reach);
        leave = std::min(leave, middle + reach);
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

Vec3 SphereShape::Closest(Vec3 point) const { return ClosestInSphere(point, {}, radius); }

std::optional<float> SphereShape::Enter(const Ray& ray) const { return EnterSphere(ray, {}, radius); }

Vec3 CapsuleShape::Closest(Vec3 point) const {
    // The nearest point of the spine serves as the middle of the sphere.
    return ClosestInSphere(point, {0, Clamp(point.y, -HalfSpine(), HalfSpine()), 0}, radius);
}

std::optional<float> CapsuleShape::Enter(const Ray& ray) const {
    // Test the infinite cylinder first. A ray that enters it above or below the capsule can only hit a cap.
    const auto& [from, direction] = ray;
    const std::optional<float> enter =
        FirstRoot(direction.x * direction.x + direction.z * direction.z, from.x * direction.x + from.z * direction.z,
                  from.x * from.x + from.z * from.z - radius * radius);
    // Without an entry, as when the ray starts within the cylinder beyond a cap or runs along the
    // axis, the origin's height picks the cap.
    const float y = ray.At(enter.value_or(0)).y;
    if (enter && std::abs(y) <= HalfSpine()) return enter;
    return EnterSphere(ray, {0, std::copysign(HalfSpine(), y), 0}, radius);
}

}  // namespace Engine
