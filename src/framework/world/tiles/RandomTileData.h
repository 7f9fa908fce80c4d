#pragma once

#include "core/extensions/Pairs.h"
#include "engine/tiles/Tile.h"

namespace Tolvar::SDK {

/// The ranges within which a random tile is shifted, turned, mirrored and scaled. A noise from 0 to 1 picks the values.
struct TileJitter {
    /// Derives a further noise from `noise`; each `scale` gives another one.
    using NoiseConversion = float (*)(float noise, float scale);

    /// Declares the fields for a class that derives from this one.
    template<class T>
    static void DescribeFields(TypeBuilder<T>& type) {
        type.Field("RandomAngle", &TileJitter::RandomAngle)
            .Field("RandomPosition", &TileJitter::RandomPosition)
            .Field("RandomScale", &TileJitter::RandomScale)
            .Field("RandomScaleRange", &TileJitter::RandomScaleRange)
            .Field("FlipX", &TileJitter::FlipX)
            .Field("FlipY", &TileJitter::FlipY)
            .Field("PerlinScale", &TileJitter::PerlinScale);
    }

    Vec3 GetPosition(float noise) const;
    Quaternion GetRotation(float noise) const;
    Vec3 GetScale(float noise, NoiseConversion convert) const;
    /// Shifts, turns and scales a spawned object so that it matches the sprite of its cell.
    void Place(SceneObject& object, const Tilemap& tilemap, float noise, Vec3 scale) const;

    FloatPair RandomAngle;  // in degrees, clockwise
    Vec2 RandomPosition;    // the largest shift along x and y
    Vec2 RandomScale;       // the largest relative change of scale along x and y
    FloatPair RandomScaleRange{1, 1};
    bool FlipX = false, FlipY = false;
    float PerlinScale = 0.5f;
};

/// The jitter of `SimpleRandomTile` and `RandomRuleTile`. Its noise depends only on the coordinates of the cell.
struct RandomTileData : TileJitter {
    static void Describe(TypeBuilder<RandomTileData>& type) { DescribeFields(type); }

    float GetNoise(Cell3 position, float offset) const;
    Vec3 GetScale(float noise) const;
    Matrix4 ApplyRandomTransform(const Matrix4& base, Cell3 position) const;
};

}  // namespace Tolvar::SDK
