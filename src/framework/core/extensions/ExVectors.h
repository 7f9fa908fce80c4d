#pragma once

#include <span>

#include "core/data/JsonObject.h"
#include "engine/math/Math.h"

/// Operations on points and sizes that the engine's vectors don't have.
namespace Tolvar::SDK::ExVectors {

/// 1 or -1 for each component; 0 counts as positive.
Vec3 Sign(Vec3 v);
Vec3 Abs(Vec3 v);
/// x and z rounded up, the height as it is.
Vec3 CeilXZ(Vec3 v);
/// The size of something on the map, or a place beside it, as it is when that is flipped: x and z change places.
inline Vec3 Flipped(Vec3 v, bool isFlipped) { return isFlipped ? Vec3{v.z, v.y, v.x} : v; }
/// To four decimals, and into 0 to 1.
Vec2 RoundClamp(Vec2 v);

/// Puts something of a size onto the map's grid: on the middle of a cell along an axis on which it covers an odd number
/// of cells, else on the nearest border, of two equally near ones the even one.
Vec3 Snap(Vec3 position, Vec3 size, bool x = true, bool y = true, bool z = true);

/// Each component between those of two multiples of the vector.
Vec3 RandomXYZ(Vec3 v, float leftMultiple = 0, float rightMultiple = 1);
/// The same on the ground: the height is 0.
Vec3 RandomXZ(Vec3 v, float leftMultiple = 0, float rightMultiple = 1);
Vec2 RandomXY(Vec2 v, float leftMultiple = 0, float rightMultiple = 1);

/// The place at a share, from 0 to 1, of the way through several points, whose stretches all count alike.
Vec3 Lerp(std::span<const Vec3> points, float share);

/// A place on the ground as saves hold it: {"x", "z"}.
Shared<JsonObject> SerializeXZ(Vec3 v);
/// From "x", "y" and "z"; what is missing is 0.
Vec3 DeserializeAsVector3(const JsonObject& saved);

}  // namespace Tolvar::SDK::ExVectors
