#include "engine/chance/Noise.h"

#include "engine/math/Math.h"
#include "engine/math/Rounding.h"

namespace Engine {

namespace {

uint32_t Mix(uint32_t x, uint32_t y) {
    uint32_t bits = x * 0x9E3779B1u ^ y * 0x85EBCA77u;
    bits = (bits ^ bits >> 15) * 0x2C1B3C6Du;
    bits = (bits ^ bits >> 12) * 0x297A2D39u;
    return bits ^ bits >> 15;
}

/// Returns the dot product of a lattice point's gradient and the offset from that point.
float Slope(uint32_t x, uint32_t y, float offsetX, float offsetY) {
    constexpr float Diagonal = 0.70710678f;
    constexpr Vec2 Directions[] = {{1, 0},  {Diagonal, Diagonal},   {0, 1},  {-Diagonal, Diagonal},
                                   {-1, 0}, {-Diagonal, -Diagonal}, {0, -1}, {Diagonal, -Diagonal}};
    return Dot(Directions[Mix(x, y) >> 29], {offsetX, offsetY});
}

/// The fade curve. Its slope is 0 at both ends, so that neighbouring squares join smoothly.
float Smooth(float share) { return share * share * share * (share * (share * 6 - 15) + 10); }

}  // namespace

float Noise(float x, float y) {
    const float floorX = std::floor(x), floorY = std::floor(y);
    const auto left = static_cast<uint32_t>(ToInt(floorX)), bottom = static_cast<uint32_t>(ToInt(floorY));
    const float dx = x - floorX, dy = y - floorY;
    const float low = Lerp(Slope(left, bottom, dx, dy), Slope(left + 1, bottom, dx - 1, dy), Smooth(dx));
    const float high =
        Lerp(Slope(left, bottom + 1, dx, dy - 1), Slope(left + 1, bottom + 1, dx - 1, dy - 1), Smooth(dx));
    // With unit gradients the magnitude is at most half the square's diagonal.
    return Clamp01(0.5f + Lerp(low, high, Smooth(dy)) * 0.70710678f);
}

}  // namespace Engine
