#pragma once

#include <span>

#include "core/data/JsonObject.h"
#include "engine/math/Math.h"

/// Operations on points and sizes that the engine's vectors don't have.
namespace Tolvar::SDK::ExVectors {

/// 1 or -1 for each component; 0 counts as positive.
Vec3 Sign(Vec3 v);
Vec3 Abs(Vec3 v);
/// Rounds x and z up and leaves y unchanged.
Vec3 CeilXZ(Vec3 v);
/// Swaps x and z if `isFlipped`, giving the size or offset for a flipped map object.
inline Vec3 FlipXZ(Vec3 v, bool isFlipped = true) { return isFlipped ? Vec3{v.z, v.y, v.x} : v; }
/// Rounds each component to four decimals and clamps it to [0, 1].
Vec2 RoundClamp(Vec2 v);

struct Axes {
    bool x = true, y = true, z = true;
};
/// Snaps an object of `size` to the map grid: to a cell centre on axes where it covers an odd number of cells,
/// otherwise to the nearest cell border (the even one on a tie).
Vec3 Snap(Vec3 position, Vec3 size, Axes axes = {});

/// Multiplies each component by its own random factor between `leftMultiple` and `rightMultiple`.
Vec3 RandomXYZ(Vec3 v, float leftMultiple = 0, float rightMultiple = 1);
/// Like RandomXYZ, but y is 0.
Vec3 RandomXZ(Vec3 v, float leftMultiple = 0, float rightMultiple = 1);
/// Like RandomXYZ for a size on the ground, whose y becomes z.
inline Vec3 RandomXZ(Vec2 v, float leftMultiple = 0, float rightMultiple = 1) {
    return RandomXZ(Vec3{v.x, 0, v.y}, leftMultiple, rightMultiple);
}
Vec2 RandomXY(Vec2 v, float leftMultiple = 0, float rightMultiple = 1);

/// Interpolates along a polyline. `share` runs from 0 to 1, and all segments have equal weight.
Vec3 Lerp(std::span<const Vec3> points, float share);

/// Serialises a ground position as {"x", "z"}.
Shared<JsonObject> SerializeXZ(Vec3 v);
/// Reads "x", "y" and "z"; missing components are 0.
Vec3 DeserializeAsVector3(const JsonObject& saved);

/// Serialises a position as {"x", "y", "z"}.
Shared<JsonObject> Serialize(Vec3 v);

/// These return `v` with one component replaced.
inline Vec3 SetX(Vec3 v, float x) { return {x, v.y, v.z}; }
inline Vec3 SetY(Vec3 v, float y) { return {v.x, y, v.z}; }
inline Vec3 SetZ(Vec3 v, float z) { return {v.x, v.y, z}; }
inline Vec2 xz(Vec3 v) { return {v.x, v.z}; }

struct Vec3Int {
    int x = 0, y = 0, z = 0;
    bool operator==(const Vec3Int&) const = default;
};

/// These round each component. Round takes halves to the even neighbour.
Vec3 Floor(Vec3 v);
Vec3 Ceil(Vec3 v);
Vec3 Round(Vec3 v);
Vec3Int RoundToInt(Vec3 v);
inline Vec3Int FloorToInt(Vec3 v) { return RoundToInt(Floor(v)); }
inline Vec3Int CeilToInt(Vec3 v) { return RoundToInt(Ceil(v)); }

}  // namespace Tolvar::SDK::ExVectors
