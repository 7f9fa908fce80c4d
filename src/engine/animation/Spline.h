#pragma once

#include <vector>

#include "engine/math/Math.h"

namespace Engine {

/// A smooth path through knots, closed if the first and last knot coincide. The parameter `share` runs from 0 to 1 and
/// is uniform in knots, not in length. Fewer than two knots are allowed.
class Spline {
public:
    Spline() = default;
    /// A tension of 0 gives straight segments; higher values give wider curves.
    explicit Spline(std::vector<Vec3> allKnots, float tension = 1);

    /// Returns `knots` with one more point at each end, which sets the direction of the curve there.
    static std::vector<Vec3> ControlPoints(std::vector<Vec3> knots);
    /// Returns the curve through all `points` but the first and the last.
    static Spline FromControlPoints(const std::vector<Vec3>& points, float tension = 1);

    const std::vector<Vec3>& Knots() const { return knots; }
    float Length() const { return length; }
    Vec3 Place(float share) const;
    /// Returns the unit tangent at `share`.
    Vec3 Tangent(float share) const;
    /// Returns the unit vector perpendicular to the path that is closest to world up.
    Vec3 Up(float share) const;

private:
    struct Spot {
        size_t knot;  // the knot at or before the position
        float share;  // the fraction of the distance to the next knot
    };
    Spot Find(float share) const;

    std::vector<Vec3> knots, slopes;
    float length = 0;
};

}  // namespace Engine
