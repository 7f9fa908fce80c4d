/*
 * Works on vectors one component at a time, to round, snap, randomise and convert them to and from
 * JSON. The random functions all end in RandomXYZ, which draws from the shared generator, and the
 * flat ones pass 0 for the axis they don't use. Lerp is the exception that works on a whole list
 * of points.
 */
#include "core/extensions/ExVectors.h"

#include "engine/chance/Random.h"
#include "engine/math/Rounding.h"

namespace Tolvar::SDK {

Vec3 ExVectors::Sign(Vec3 v) {
    const auto sign = [](float k) { return k >= 0 ? 1.0f : -1.0f; };
    return {sign(v.x), sign(v.y), sign(v.z)};
}

Vec3 ExVectors::Abs(Vec3 v) { return {std::abs(v.x), std::abs(v.y), std::abs(v.z)}; }

Vec3 ExVectors::CeilXZ(Vec3 v) { return {std::ceil(v.x), v.y, std::ceil(v.z)}; }

Vec2 ExVectors::RoundClamp(Vec2 v) {
    const auto round = [](float k) { return Clamp01(RoundEven(k * 10000) / 10000); };
    return {round(v.x), round(v.y)};
}

Vec3 ExVectors::Snap(Vec3 position, Vec3 size, Axes axes) {
    const auto [x, y, z] = axes;
    // Lengths are rounded up to whole cells first, so 2.4 counts as 3. At place 4.2, a length of 3
    // gives 4.5 and covers 3 to 6, while a length of 2 gives 4 and covers 3 to 5.
    const auto snap = [](float place, float length) {
        const bool isOdd = ToInt(std::ceil(length)) % 2 != 0;
        return isOdd ? std::floor(place) + 0.5f : RoundEven(place);
    };
    return {x ? snap(position.x, size.x) : position.x, y ? snap(position.y, size.y) : position.y,
            z ? snap(position.z, size.z) : position.z};
}

Vec3 ExVectors::RandomXYZ(Vec3 v, float leftMultiple, float rightMultiple) {
    // The box is given by its centre and size: for a component of 4 with multiples 0.5 and 1.5,
    // both are 4, so the draw lies between 2 and 6. A component of 0 stays 0.
    return Random::Shared().InBox({v * ((leftMultiple + rightMultiple) / 2), v * (rightMultiple - leftMultiple)});
}

Vec3 ExVectors::RandomXZ(Vec3 v, float leftMultiple, float rightMultiple) {
    return RandomXYZ({v.x, 0, v.z}, leftMultiple, rightMultiple);
}

Vec2 ExVectors::RandomXY(Vec2 v, float leftMultiple, float rightMultiple) {
    const Vec3 drawn = RandomXYZ({v.x, v.y, 0}, leftMultiple, rightMultiple);
    return {drawn.x, drawn.y};
}

Vec3 ExVectors::Lerp(std::span<const Vec3> points, float share) {
    if (points.empty()) return {};
    const size_t last = points.size() - 1;
    // The whole part of `place` selects the segment and the rest is the position in it: with three
    // points, a share of 0.75 gives 1.5, halfway between the last two.
    const float place = Clamp01(share) * static_cast<float>(last);
    const auto from = static_cast<size_t>(place);
    // At a share of 1, `from` is already the last index, so the next one must be capped to stay
    // inside the list.
    return Engine::Lerp(points[from], points[std::min(from + 1, last)], place - static_cast<float>(from));
}

Shared<JsonObject> ExVectors::SerializeXZ(Vec3 v) { return MakeShared<JsonObject>(JsonObject{{"x", v.x}, {"z", v.z}}); }

Vec3 ExVectors::DeserializeAsVector3(const JsonObject& saved) {
    return {saved.Get("x").To<float>(), saved.Get("y").To<float>(), saved.Get("z").To<float>()};
}

Shared<JsonObject> ExVectors::Serialize(Vec3 v) {
    return MakeShared<JsonObject>(JsonObject{{"x", v.x}, {"y", v.y}, {"z", v.z}});
}

Vec3 ExVectors::Floor(Vec3 v) { return {std::floor(v.x), std::floor(v.y), std::floor(v.z)}; }

Vec3 ExVectors::Ceil(Vec3 v) { return {std::ceil(v.x), std::ceil(v.y), std::ceil(v.z)}; }

Vec3 ExVectors::Round(Vec3 v) { return {RoundEven(v.x), RoundEven(v.y), RoundEven(v.z)}; }

ExVectors::Vec3Int ExVectors::RoundToInt(Vec3 v) {
    // Without the qualifier, the name would find this function's own namespace first and not the
    // version for a single float.
    return {Engine::RoundToInt(v.x), Engine::RoundToInt(v.y), Engine::RoundToInt(v.z)};
}

}  // namespace Tolvar::SDK
