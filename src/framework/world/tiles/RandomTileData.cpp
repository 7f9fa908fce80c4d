/*
 * Turns one noise value into a shift, a turn and a scale. `Place` applies them to a spawned
 * object, and `ApplyRandomTransform` to the matrix of a sprite.
 */
#include "world/tiles/RandomTileData.h"

#include "engine/tiles/Tilemap.h"
#include "world/tiles/GridNoise.h"

namespace Tolvar::SDK {

namespace {

// The range -10 to 30 with noise 0.25 gives 0. Noise outside 0 to 1 yields an end of the range.
float PickInRange(FloatPair range, float noise) { return range.Left + Clamp01(noise) * (range.Right - range.Left); }

// Noise 0 gives -`largest`, 0.5 gives 0 and 1 gives `largest`.
float PickAroundZero(float largest, float noise) { return (noise - 0.5f) * 2 * largest; }

}  // namespace

Vec3 TileJitter::GetPosition(float noise) const {
    if (RandomPosition == Vec2{}) return {};
    return {PickAroundZero(RandomPosition.x, noise), PickAroundZero(RandomPosition.y, std::fmod(noise * 100, 1.0f)), 0};
}

Quaternion TileJitter::GetRotation(float noise) const {
    return Quaternion::AxisAngle(Forward, -PickInRange(RandomAngle, noise));
}

Vec3 TileJitter::GetScale(float noise, NoiseConversion convert) const {
    Vec2 scale{1, 1};
    // With the conversion of `RandomTile`, noise 0.75 gives 2.4, thus 0.4, and flips; 0.25 gives
    // 0.8 and does not.
    if (FlipX && convert(noise, 3.2f) <= 0.5f) scale.x = -1;
    if (FlipY && convert(noise, 51.8f) <= 0.5f) scale.y = -1;
    if (RandomScale != Vec2{}) {
        scale.x *= PickAroundZero(RandomScale.x, convert(noise, 25.3f)) + 1;
        scale.y *= PickAroundZero(RandomScale.y, convert(noise, 482.1f)) + 1;
    }
    // The same factor for both axes keeps the proportions.
    scale *= PickInRange(RandomScaleRange, convert(noise, 241.7f));
    return {scale.x, scale.y, 1};
}

void TileJitter::Place(SceneObject& object, const Tilemap& tilemap, float noise, Vec3 scale) const {
    const Quaternion plane = tilemap.Orientation();
    // The shift is added to the current position, so a second call would move the object again;
    // the rotation and the scale are overwritten.
    object.SetLocalPosition(object.LocalPosition() + plane * GetPosition(noise));
    // Turns about the forward axis of the tile map's orientation instead of the object's own.
    object.SetLocalRotation(plane * GetRotation(noise) * plane.Inverse());
    object.SetLocalScale(scale);
}

float RandomTileData::GetNoise(Cell3 position, float offset) const {
    return GridNoise::GetStaticNoise(position, PerlinScale, offset);
}

Vec3 RandomTileData::GetScale(float noise) const {
    return TileJitter::GetScale(noise,
                                [](float value, float scale) { return GridNoise::ConvertNoise(value, scale, 0); });
}

Matrix4 RandomTileData::ApplyRandomTransform(const Matrix4& base, Cell3 position) const {
    const float noise = GetNoise(position, GridNoise::TransformOffset);
    return base * Matrix4::Placement(GetPosition(noise), GetRotation(noise), GetScale(noise));
}

}  // namespace Tolvar::SDK
