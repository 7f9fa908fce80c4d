/*
 * Samples the noise on a grid for range and smoothness, and pins three exact values so that a
 * changed formula shows.
 */
#include "engine/chance/Noise.h"

#include <gtest/gtest.h>
#include <algorithm>
#include <cmath>

using Engine::Noise;

TEST(Noise, IsSmoothAndFillsItsRange) {
    float low = 1, high = 0, steepest = 0;
    // This makes 400 rows of 500 points, with x from -12 to 12.95 and y from -10 to 9.95.
    for (int i = 0; i < 200'000; i++) {
        const float x = static_cast<float>(i % 500) * 0.05f - 12, y = static_cast<float>(i / 500) * 0.05f - 10;
        const float value = Noise(x, y);
        low = std::min(low, value);
        high = std::max(high, value);
        steepest = std::max(steepest, std::abs(Noise(x + 0.01f, y) - value));
    }
    EXPECT_GE(low, 0);
    EXPECT_LT(low, 0.1f);
    EXPECT_GT(high, 0.9f);
    EXPECT_LE(high, 1);
    EXPECT_LT(steepest, 0.03f);
}

// The look of the ground hangs on these.
TEST(Noise, IsTheSameEverywhere) {
    EXPECT_EQ(Noise(3, -8), 0.5f);
    EXPECT_EQ(Noise(0.25f, 0.75f), 0.357927352f);
    EXPECT_EQ(Noise(100000.5f, -7.125f), 0.377349317f);
}
