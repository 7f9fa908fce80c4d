/*
 * Holds the shared generator and draws points in boxes and circles.
 */
#include "engine/chance/Random.h"

#include "engine/text/NameHash.h"

namespace Engine {

constinit Random Random::shared;

Random::Random(std::string_view seed) : Random(static_cast<uint64_t>(NameHash(seed))) {}

Vec3 Random::InBox(const Bounds& box) {
    const Vec3 low = box.Minimum(), high = box.Maximum();
    // Separate declarations fix the order of the draws, so a seed gives repeatable points.
    const float x = Between(low.x, high.x), y = Between(low.y, high.y), z = Between(low.z, high.z);
    return {x, y, z};
}

Vec2 Random::InCircle(float radius) {
    for (;;) {
        const float x = Between(-1, 1), y = Between(-1, 1);
        // Rejecting the square's corners, about 21% of draws, keeps the points evenly spread.
        if (x * x + y * y <= 1) return Vec2{x, y} * radius;
    }
}

}  // namespace Engine
