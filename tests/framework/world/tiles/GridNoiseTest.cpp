/*
 * Checks the storage and the noise behind random tiles. GridDataContainer keeps values in chunks
 * of 16 x 16 cells, and GridNoise gives a cell a repeatable value that can be replaced by the next
 * one.
 */
#include "world/tiles/GridNoise.h"

#include "engine/chance/Random.h"
#include "engine/TestEngine.h"

namespace Tolvar::SDK {
namespace {

TEST(GridDataContainer, GrowsAndShrinksByChunks) {
    GridDataContainer<int> grid;
    int value = 9;
    EXPECT_FALSE(grid.TryGetValue({3, 3}, value));
    EXPECT_EQ(value, 0);
    grid.SetValue({0, 0}, 1);
    EXPECT_EQ(grid.ChunkBounds(), (CellRect{0, 0, 1, 1}));
    grid.SetValue({40, -20}, 2);
    // 40 falls in chunk 2 and -20 in chunk -2, as division rounds down, so the bounds span 3 x 3
    // chunks.
    EXPECT_EQ(grid.ChunkBounds(), (CellRect{0, -2, 3, 3}));
    // Presence goes by chunk: this cell was never set but shares the chunk of (0, 0).
    EXPECT_TRUE(grid.HasValue({15, 15}));
    EXPECT_FALSE(grid.HasValue({16, 0}));
    grid.SetValue({-1, -1}, 3);
    // Cell (-1, -1) is the last in its chunk: 15 x 16 + 15 = 255.
    EXPECT_EQ(grid.ChunkGet({-16, -16}, false)->GetValue(255), 3);
    EXPECT_EQ(grid.GetValue({40, -20}), 2);

    grid.ResizeBounds({0, 0, 16, 16});
    // The far corner (16, 16) already falls in the next chunk, hence 2 x 2.
    EXPECT_EQ(grid.ChunkBounds(), (CellRect{0, 0, 2, 2}));
    EXPECT_EQ(grid.GetValue({0, 0}), 1);
    EXPECT_EQ(grid.GetValue({40, -20}), 0);
}

TEST(GridNoise, HashesInSinglePrecision) {
    EXPECT_EQ(GridNoise::GetStaticNoise({0, 0, 0}), 0);
    EXPECT_EQ(GridNoise::GetStaticNoise({1, 0, 7}), 0.625f);
    EXPECT_EQ(GridNoise::GetStaticNoise({1, 0, 0}, 0.5f, 100000), 0.375f);
    EXPECT_EQ(GridNoise::GetStaticNoise({1, 0, 0}, 0.5f, 200000), 0.25f);
    EXPECT_EQ(GridNoise::GetStaticNoise({1, 0, 0}, 0.5f, 20000), 0.328125f);
}

TEST(GridNoise, DerivesTheNextValueWithoutDrawingFromTheSharedGenerator) {
    TestEngine engine;
    auto& noise = SceneObject::Create("map").Add<GridNoise>();
    const float base = noise.GetBaseNoise({2, 2, 0});
    EXPECT_NE(base, noise.GetBaseNoise({3, 2, 0}));
    const Random before = Random::Shared();
    const float next = noise.GetBaseNoiseNext({2, 2, 0});
    EXPECT_NE(next, base);
    // The third coordinate makes no difference: the change made at 1 is read at 0.
    noise.RandomizeNext({2, 2, 1});
    EXPECT_EQ(noise.GetBaseNoise({2, 2, 0}), next);
    EXPECT_EQ(Random::Shared(), before);
}

}  // namespace
}  // namespace Tolvar::SDK
