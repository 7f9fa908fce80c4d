#pragma once

#include <vector>

#include "engine/math/Math.h"

namespace Engine {

/// A smooth way through knots. It is closed where the first and the last knot coincide. All shares from 0 to 1 are
/// counted in knots, not in length; one knot or none is legal and leads nowhere.
class Spline {
public:
    Spline() = default;
    /// Without tension the way is straight; with more it swings out wider.
    explicit Spline(std::vector<Vec3> allKnots, float tension = 1);

    const std::vector<Vec3>& Knots() const { return knots; }
    float Length() const { return length; }
    Vec3 Place(float share) const;
    /// The direction of the way there, of length 1.
    Vec3 Tangent(float share) const;
    /// The direction across the way that points up the most, of length 1.
    Vec3 Up(float share) const;

private:
    struct Spot {
        size_t knot;  // at or before it
        float share;  // of the way to the next
    };
    Spot Find(float share) const;

    std::vector<Vec3> knots, slopes;
    float length = 0;
};

}  // namespace Engine
