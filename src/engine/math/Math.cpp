/*
 * Implements the vector, rotation, matrix and box operations, leaning on glm for the heavier ones
 * and converting to its types and back. Matrices are stored by column, with the translation in
 * elements 12 to 14, and the projections are left-handed. Several functions give degenerate input
 * a fixed result: short vectors normalize to zero, and Inverse() hands flattened matrices to a
 * routine of their own. Callers give and get angles in degrees, while the calculations use
 * radians.
 */
#include "engine/math/Math.h"

#include "engine/math/Rounding.h"

#include <algorithm>
#include <glm/ext/matrix_clip_space.hpp>
#include <glm/gtc/quaternion.hpp>
#include <glm/gtc/type_ptr.hpp>

namespace Engine {

namespace {

constexpr float ShortestDirection = 1e-5f, ShortestAxis = 1e-10f;

template<class Vector>
Vector Normalize(Vector v) {
    const float length = v.Length();
    return length > ShortestDirection ? v / length : Vector{};
}

glm::quat ToGlm(Quaternion q) { return glm::quat(q.w, q.x, q.y, q.z); }
Quaternion FromGlm(const glm::quat& q) { return {q.x, q.y, q.z, q.w}; }

glm::mat4 ToGlm(const Matrix4& matrix) { return glm::make_mat4(matrix.m); }
Matrix4 FromGlm(const glm::mat4& matrix) {
    Matrix4 result;
    std::copy_n(glm::value_ptr(matrix), 16, result.m);
    return result;
}

float ToDegrees(float radians) {
    const float degrees = radians * RadiansToDegrees;
    const float positive = degrees < 0 ? degrees + 360 : degrees;
    // A tiny negative angle plus 360 rounds to exactly 360 in a float, and becomes 0 here to keep
    // the result below 360.
    return positive < 360 ? positive : 0;
}

/// Returns the part of `axis` orthogonal to the earlier axes; zero if it is linearly dependent on them.
glm::vec3 OwnPart(glm::vec3 axis, const glm::vec3* earlier, int count) {
    glm::vec3 rest = axis;
    for (int i = 0; i < count; i++) rest -= earlier[i] * glm::dot(rest, earlier[i]);
    // The limit grows with the axis, so that a small scale alone doesn't count as dependence.
    return glm::length(rest) > std::max(1e-5f * glm::length(axis), ShortestAxis) ? glm::normalize(rest) : glm::vec3(0);
}

glm::vec3 AnyAcross(const glm::vec3& a, const glm::vec3& b) {
    if (a != glm::vec3(0) && b != glm::vec3(0)) return glm::cross(a, b);
    // The sum picks the one that is nonzero, if there is one. It is then crossed with x, or with y
    // if it lies near x, since nearly parallel vectors have almost no cross product.
    const glm::vec3 line = a + b;
    if (line == glm::vec3(0)) return glm::vec3(1, 0, 0);
    return glm::normalize(glm::cross(line, std::abs(line.x) < 0.7f ? glm::vec3(1, 0, 0) : glm::vec3(0, 1, 0)));
}

/// Inverts a singular matrix by substituting a direction for each degenerate axis and zeroing its part of the result.
glm::mat3 InverseOfFlat(glm::mat3 axes) {
    glm::vec3 own[3];
    for (int i = 0; i < 3; i++) own[i] = OwnPart(axes[i], own, i);
    bool flat[3];
    for (int i = 0; i < 3; i++) {
        flat[i] = own[i] == glm::vec3(0);
        // Stored in `own` as well, so that a second flat axis is built across this one too.
        if (flat[i]) axes[i] = own[i] = AnyAcross(own[(i + 1) % 3], own[(i + 2) % 3]);
    }
    glm::mat3 inverse = glm::inverse(axes);
    for (int i = 0; i < 3; i++) {
        // Row i of the inverse yields the coordinate along axis i. For a scale of (2, 0, 4), the
        // substitute gives (0.5, 1, 0.25), and clearing its row leaves (0.5, 0, 0.25).
        if (flat[i]) inverse[0][i] = inverse[1][i] = inverse[2][i] = 0;
    }
    return inverse;
}

}  // namespace

Vec2 Vec2::Normalized() const { return Normalize(*this); }
Vec3 Vec3::Normalized() const { return Normalize(*this); }

Quaternion Quaternion::AxisAngle(Vec3 axis, float degrees) {
    const Vec3 unit = axis.Normalized();
    return FromGlm(glm::angleAxis(degrees * DegreesToRadians, glm::vec3(unit.x, unit.y, unit.z)));
}

Quaternion Quaternion::Euler(Vec3 degrees) {
    // Turns about z first, then x, then y. ToEuler() takes the matrix apart on the same
    // assumption, so both must change together.
    return AxisAngle(Up, degrees.y) * AxisAngle(Right, degrees.x) * AxisAngle(Forward, degrees.z);
}

Quaternion Quaternion::Look(Vec3 direction, Vec3 up) {
    const Vec3 forward = direction.Normalized();
    if (forward == Vec3{}) return {};
    Vec3 right = Cross(up, forward).Normalized();
    // When looking along `up`, act as if the view had been pitched there from the horizon.
    if (right == Vec3{}) right = Cross(std::abs(forward.y) > 0.5f ? Forward * -forward.y : Up, forward).Normalized();
    const Vec3 top = Cross(forward, right);
    return FromGlm(
        glm::quat_cast(glm::mat3(right.x, right.y, right.z, top.x, top.y, top.z, forward.x, forward.y, forward.z)));
}

Vec3 Quaternion::ToEuler() const {
    const glm::mat3 m = glm::mat3_cast(ToGlm(*this));
    const float sine = std::clamp(-m[2][1], -1.0f, 1.0f);
    // In gimbal lock, rotations about y and z coincide; assign it all to y.
    const bool upright = std::abs(sine) > 0.999999f;
    // Looking straight up or down, the cosine of the pitch is near zero and so are both usual
    // arguments, so the heading is read from the x axis instead.
    const float heading = upright ? std::atan2(-m[0][2], m[0][0]) : std::atan2(m[2][0], m[2][2]);
    const float roll = upright ? 0 : std::atan2(m[0][1], m[1][1]);
    return {ToDegrees(std::asin(sine)), ToDegrees(heading), ToDegrees(roll)};
}

Quaternion Quaternion::Normalized() const { return FromGlm(glm::normalize(ToGlm(*this))); }

Quaternion Slerp(Quaternion a, Quaternion b, float share) { return FromGlm(glm::slerp(ToGlm(a), ToGlm(b), share)); }

Matrix4 Matrix4::Placement(Vec3 position, Quaternion rotation, Vec3 scale) {
    const Vec3 x = rotation * Right * scale.x, y = rotation * Up * scale.y, z = rotation * Forward * scale.z;
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane) {
    return FromGlm(glm::orthoLH_NO(left, right, bottom, top, nearPlane, farPlane));
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane) {
    return FromGlm(glm::perspectiveLH_NO(verticalDegrees * DegreesToRadians, aspect, nearPlane, farPlane));
}

Matrix4 Matrix4::operator*(const Matrix4& b) const { return FromGlm(ToGlm(*this) * ToGlm(b)); }

Matrix4 Matrix4::Inverse() const {
    const glm::mat4 matrix = ToGlm(*this);
    const bool affine = m[3] == 0 && m[7] == 0 && m[11] == 0 && m[15] == 1;
    if (!affine) return FromGlm(glm::inverse(matrix));

    const glm::mat3 axes(matrix);
    const float size = glm::length(axes[0]) * glm::length(axes[1]) * glm::length(axes[2]);
    // Compares the volume with that of a box with the same edge lengths, so size alone hardly
    // matters: a scale of 0.001 gives 1e-9 against a limit of 1e-14. The negation also sends NaN
    // to the flat branch.
    const bool flat = !(std::abs(glm::determinant(axes)) > std::max(1e-5f * size, 1e-30f));
    const glm::mat3 inverse = flat ? InverseOfFlat(axes) : glm::inverse(axes);
    glm::mat4 result(inverse);
    result[3] = glm::vec4(-(inverse * glm::vec3(matrix[3])), 1);
    return FromGlm(result);
}

Vec3 Matrix4::Project(Vec3 p) const {
    const float depth = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    // Depths near zero are moved to 1e-6 with their sign kept, which avoids a division by zero.
    return Point(p) / (std::abs(depth) > 1e-6f ? depth : std::copysign(1e-6f, depth));
}

// Tests a box of zero size, so points on the border count as inside.
bool Bounds::Contains(Vec3 p) const { return Overlaps({p, {}}); }

bool Bounds::Overlaps(const Bounds& b) const {
    const Vec3 low = Minimum(), high = Maximum(), otherLow = b.Minimum(), otherHigh = b.Maximum();
    return low.x <= otherHigh.x && otherLow.x <= high.x && low.y <= otherHigh.y && otherLow.y <= high.y &&
           low.z <= otherHigh.z && otherLow.z <= high.z;
}

Bounds Bounds::Including(const Bounds& b) const {
    const Vec3 low = Minimum(), high = Maximum(), otherLow = b.Minimum(), otherHigh = b.Maximum();
    const Vec3 least{std::min(low.x, otherLow.x), std::min(low.y, otherLow.y), std::min(low.z, otherLow.z)};
    const Vec3 most{std::max(high.x, otherHigh.x), std::max(high.y, otherHigh.y), std::max(high.z, otherHigh.z)};
    return {(least + most) * 0.5f, most - least};
}

Bounds Bounds::Through(const Matrix4& mapping) const {
    const auto reach = [&](int row) {
        // Absolute values add up the furthest reach of any corner. A cube of size 2 turned 45
        // degrees about y gets 0.707 * 2 + 0.707 * 2 = 2.83 along x and z, and keeps 2 along y.
        return std::abs(mapping.m[row]) * size.x + std::abs(mapping.m[row + 4]) * size.y +
               std::abs(mapping.m[row + 8]) * size.z;
    };
    return {mapping.Point(center), {reach(0), reach(1), reach(2)}};
}

bool MeetPlane(const Ray& ray, Vec3 pointOnPlane, Vec3 normal, float& distance) {
    const float approach = Dot(ray.direction, normal);
    if (std::abs(approach) < 1e-6f) return false;
    // Counted in lengths of the ray's direction, and negative if the plane lies behind the origin.
    // From height 10 straight down to a floor at 0, -10 / -1 gives 10.
    distance = Dot(pointOnPlane - ray.origin, normal) / approach;
    return true;
}

Color8 ToColor8(Color color) {
    const auto toByte = [](float part) { return static_cast<uint8_t>(RoundToInt(Clamp01(part) * 255)); };
    return {toByte(color.r), toByte(color.g), toByte(color.b), toByte(color.a)};
}

Color ToColor(Color8 color) {
    const auto toFloat = [](uint8_t part) { return static_cast<float>(part) / 255; };
    return {toFloat(color.r), toFloat(color.g), toFloat(color.b), toFloat(color.a)};
}

}  // namespace Engine
