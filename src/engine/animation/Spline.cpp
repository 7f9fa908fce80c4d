/*
 * Builds a cubic curve through knots and evaluates its position and directions. Construction adds
 * a control point at each end, derives a slope for each knot from its two neighbours, and then
 * measures the length by sampling. Place and Tangent both use Find to turn a share into a segment
 * and a fraction within it, and Up builds on Tangent.
 */
#include "engine/animation/Spline.h"

#include <algorithm>

namespace Engine {

Spline::Spline(std::vector<Vec3> allKnots, float tension)
    : Spline(FromControlPoints(ControlPoints(std::move(allKnots)), tension)) {}

std::vector<Vec3> Spline::ControlPoints(std::vector<Vec3> knots) {
    if (knots.empty()) return knots;
    // With a single knot, `inner` is 0, so the mirrored points coincide with that knot.
    const size_t last = knots.size() - 1, inner = std::min<size_t>(last, 1);
    const bool isClosed = last > 1 && knots[0] == knots[last];
    // At an open end, extrapolate by mirroring the neighbouring knot.
    const Vec3 before = isClosed ? knots[last - 1] : knots[0] * 2 - knots[inner];
    const Vec3 after = isClosed ? knots[1] : knots[last] * 2 - knots[last - inner];
    knots.insert(knots.begin(), before);
    knots.push_back(after);
    return knots;
}

Spline Spline::FromControlPoints(const std::vector<Vec3>& points, float tension) {
    Spline curve;
    for (size_t i = 1; i + 1 < points.size(); ++i) {
        curve.knots.push_back(points[i]);
        // Half the way between the neighbours: on one axis, points 0, 1 and 4 give the middle knot
        // a slope of 2 at tension 1.
        curve.slopes.push_back((points[i + 1] - points[i - 1]) * (0.5f * tension));
    }

    constexpr int StepsPerKnot = 16;
    // Three knots give 32 chords. With fewer than two knots the count isn't positive, so the
    // length stays 0.
    const int steps = (static_cast<int>(curve.knots.size()) - 1) * StepsPerKnot;
    Vec3 place = curve.Place(0);
    for (int i = 1; i <= steps; ++i) {
        const Vec3 next = curve.Place(static_cast<float>(i) / static_cast<float>(steps));
        curve.length += Distance(place, next);
        place = next;
    }
    return curve;
}

Spline::Spot Spline::Find(float share) const {
    const auto last = static_cast<float>(knots.size() - 1);
    // Needs at least two knots. The cap keeps share 1 in the last segment: with four knots it
    // gives knot 2 and fraction 1, so `knot + 1` stays valid.
    const float spot = Clamp01(share) * last, knot = std::min(std::floor(spot), last - 1);
    return {static_cast<size_t>(knot), spot - knot};
}

Vec3 Spline::Place(float share) const {
    if (knots.size() < 2) return knots.empty() ? Vec3() : knots[0];
    const auto [i, t] = Find(share);
    const Vec3 way = knots[i + 1] - knots[i];
    // The correction to the straight line vanishes at t = 0 and t = 1, so the curve meets its
    // knots.
    return knots[i] + way * t + ((slopes[i] - way) * (1 - t) - (slopes[i + 1] - way) * t) * (t * (1 - t));
}

Vec3 Spline::Tangent(float share) const {
    if (knots.size() < 2) return Forward;
    const auto [i, t] = Find(share);
    const Vec3 way = knots[i + 1] - knots[i];
    // The derivative of Place by t; it equals the knots' slopes at the two ends.
    const Vec3 slope = way + (slopes[i] - way) * ((1 - t) * (1 - 3 * t)) + (slopes[i + 1] - way) * (t * (3 * t - 2));
    const Vec3 direction = slope.Normalized();
    return direction == Vec3() ? Forward : direction;
}

Vec3 Spline::Up(float share) const {
    const Vec3 tangent = Tangent(share);
    const Vec3 up = (Engine::Up - tangent * Dot(Engine::Up, tangent)).Normalized();
    // On a vertical path nothing remains of world up, so Forward is used instead.
    return up == Vec3() ? (Forward - tangent * Dot(Forward, tangent)).Normalized() : up;
}

}  // namespace Engine
