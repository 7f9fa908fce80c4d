#pragma once

#include <cmath>
#include <cstdint>

/// Vectors, rotations, rectangles and colours. The ground is the x-z plane, y points up, and a cell is one unit.
namespace Engine {

inline constexpr float Pi = 3.14159265358979f;
inline constexpr float DegreesToRadians = Pi / 180.0f;
inline constexpr float RadiansToDegrees = 180.0f / Pi;

struct Vec2 {
    float x = 0, y = 0;

    Vec2 operator+(Vec2 b) const { return {x + b.x, y + b.y}; }
    Vec2 operator-(Vec2 b) const { return {x - b.x, y - b.y}; }
    Vec2 operator-() const { return {-x, -y}; }
    Vec2 operator*(Vec2 b) const { return {x * b.x, y * b.y}; }
    Vec2 operator*(float k) const { return {x * k, y * k}; }
    Vec2 operator/(float k) const { return {x / k, y / k}; }
    Vec2& operator+=(Vec2 b) { return *this = *this + b; }
    Vec2& operator-=(Vec2 b) { return *this = *this - b; }
    Vec2& operator*=(float k) { return *this = *this * k; }

    float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Returns the unit vector, or zero if the vector is too short to have a direction.
    Vec2 Normalized() const;
    /// Compares with a small tolerance for rounding errors.
    friend bool operator==(Vec2 a, Vec2 b) { return (a - b).SquaredLength() < 1e-10f; }
};

struct Vec3 {
    float x = 0, y = 0, z = 0;

    Vec3 operator+(Vec3 b) const { return {x + b.x, y + b.y, z + b.z}; }
    Vec3 operator-(Vec3 b) const { return {x - b.x, y - b.y, z - b.z}; }
    Vec3 operator-() const { return {-x, -y, -z}; }
    Vec3 operator*(Vec3 b) const { return {x * b.x, y * b.y, z * b.z}; }
    Vec3 operator*(float k) const { return {x * k, y * k, z * k}; }
    Vec3 operator/(float k) const { return {x / k, y / k, z / k}; }
    Vec3& operator+=(Vec3 b) { return *this = *this + b; }
    Vec3& operator-=(Vec3 b) { return *this = *this - b; }
    Vec3& operator*=(float k) { return *this = *this * k; }

    float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Returns the unit vector, or zero if the vector is too short to have a direction.
    Vec3 Normalized() const;
    friend bool operator==(Vec3 a, Vec3 b) { return (a - b).SquaredLength() < 1e-10f; }
};

inline constexpr Vec3 Up{0, 1, 0}, Right{1, 0, 0}, Forward{0, 0, 1};

inline float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }
inline float Dot(Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline Vec3 Cross(Vec3 a, Vec3 b) { return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x}; }
inline float Distance(Vec2 a, Vec2 b) { return (a - b).Length(); }
inline float Distance(Vec3 a, Vec3 b) { return (a - b).Length(); }

inline float Lerp(float a, float b, float share) { return a + (b - a) * share; }
inline Vec2 Lerp(Vec2 a, Vec2 b, float share) { return a + (b - a) * share; }
inline Vec3 Lerp(Vec3 a, Vec3 b, float share) { return a + (b - a) * share; }
inline float Clamp(float value, float low, float high) { return value < low ? low : value > high ? high : value; }
inline float Clamp01(float value) { return Clamp(value, 0, 1); }

/// A whole cell of the map or a size in cells.
struct Cell {
    int x = 0, y = 0;

    Cell operator+(Cell b) const { return {x + b.x, y + b.y}; }
    Cell operator-(Cell b) const { return {x - b.x, y - b.y}; }
    bool operator==(const Cell&) const = default;
};

/// A rotation. A positive angle about Up turns Forward towards Right.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static Quaternion AxisAngle(Vec3 axis, float degrees);
    /// Degrees about z, then x, then y.
    static Quaternion Euler(Vec3 degrees);
    /// Turns Forward towards a direction, keeping `up` up.
    static Quaternion Look(Vec3 direction, Vec3 up = Up);

    /// The Euler angles, each in [0, 360).
    Vec3 ToEuler() const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;
    /// Returns the rotation that applies `b` first and then this one.
    Quaternion operator*(Quaternion b) const {
        return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
                w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
    }
    Vec3 operator*(Vec3 v) const {
        const Vec3 axis{x, y, z}, side = Cross(axis, v) * 2;
        return v + side * w + Cross(axis, side);
    }
    bool operator==(const Quaternion&) const = default;
};

Quaternion Slerp(Quaternion a, Quaternion b, float share);

/// An affine or projective transform, stored in column-major order.
struct Matrix4 {
    float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static Matrix4 Placement(Vec3 position, Quaternion rotation, Vec3 scale);
    /// Both projections look along Forward; depth runs from -1 at the near plane to 1 at the far one.
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane);
    static Matrix4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane);

    Matrix4 operator*(const Matrix4& b) const;
    /// Returns the inverse. An axis with zero scale maps to 0, so the result is always finite.
    Matrix4 Inverse() const;
    Vec3 Point(Vec3 p) const { return Direction(p) + Vec3{m[12], m[13], m[14]}; }
    Vec3 Direction(Vec3 d) const {
        return {m[0] * d.x + m[4] * d.y + m[8] * d.z, m[1] * d.x + m[5] * d.y + m[9] * d.z,
                m[2] * d.x + m[6] * d.y + m[10] * d.z};
    }
    /// Transforms a point with perspective division. The result is finite even in the camera's plane.
    Vec3 Project(Vec3 p) const;
    bool operator==(const Matrix4&) const = default;
};

/// An axis-aligned rectangle, given by its lower left corner and size.
struct Rectangle {
    Vec2 position, size;

    float Left() const { return position.x; }
    float Right() const { return position.x + size.x; }
    float Bottom() const { return position.y; }
    float Top() const { return position.y + size.y; }
    Vec2 Center() const { return position + size * 0.5f; }
    bool Contains(Vec2 p) const { return p.x >= Left() && p.x < Right() && p.y >= Bottom() && p.y < Top(); }
    bool Overlaps(const Rectangle& b) const {
        return Left() < b.Right() && b.Left() < Right() && Bottom() < b.Top() && b.Bottom() < Top();
    }
    friend bool operator==(const Rectangle& a, const Rectangle& b) = default;
};

/// An axis-aligned bounding box.
struct Bounds {
    Vec3 center, size;

    Vec3 Minimum() const { return center - size * 0.5f; }
    Vec3 Maximum() const { return center + size * 0.5f; }
    bool Contains(Vec3 p) const;
    bool Overlaps(const Bounds& b) const;
    /// Returns the smallest box that contains both.
    Bounds Including(const Bounds& b) const;
    Bounds Including(Vec3 point) const { return Including(Bounds{point, {}}); }
    /// Returns the axis-aligned bounds of this box after an affine transform.
    Bounds Through(const Matrix4& mapping) const;
    friend bool operator==(const Bounds& a, const Bounds& b) = default;
};

struct Ray {
    Vec3 origin, direction;

    Vec3 At(float distance) const { return origin + direction * distance; }
};

/// Intersects a ray with a plane. `distance` is negative behind the origin. Returns false if they are parallel.
bool MeetPlane(const Ray& ray, Vec3 pointOnPlane, Vec3 normal, float& distance);

/// Red, green, blue and opacity from 0 to 1, not premultiplied.
struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static constexpr Color FromHex(uint32_t rgb, float alpha = 1) {
        return {static_cast<float>(rgb >> 16 & 255) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
                static_cast<float>(rgb & 255) / 255, alpha};
    }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    Color operator*(Color o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
    /// Compares with a small tolerance.
    bool operator==(Color o) const {
        const float red = r - o.r, green = g - o.g, blue = b - o.b, opacity = a - o.a;
        return red * red + green * green + blue * blue + opacity * opacity < 1e-10f;
    }
};

inline constexpr Color White{1, 1, 1, 1}, Black{0, 0, 0, 1}, Transparent{0, 0, 0, 0};

inline Color Lerp(Color a, Color b, float share) {
    return {Lerp(a.r, b.r, share), Lerp(a.g, b.g, share), Lerp(a.b, b.b, share), Lerp(a.a, b.a, share)};
}

/// A colour as vertices hold it.
struct Color8 {
    uint8_t r = 255, g = 255, b = 255, a = 255;

    bool operator==(const Color8&) const = default;
};

Color8 ToColor8(Color color);
Color ToColor(Color8 color);

}  // namespace Engine
