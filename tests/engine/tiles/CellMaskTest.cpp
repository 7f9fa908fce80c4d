/*
 * Builds a cover mesh from a small mask and asks whether its quads lie over given points.
 */
#include "engine/tiles/CellMask.h"

#include "engine/TestEngine.h"

namespace Engine {
namespace {

TEST(CellMask, CoversTheSurroundingsOfMarkedPixelsAndContinuesBeyondTheEdge) {
    const TestEngine engine;
    Gpu::Pixels mask(40, 30, Gpu::PixelFormat::Rgba8, {0, 0, 0, 255});
    mask.Set(20, 15, {90, 0, 0, 255});
    mask.Set(39, 3, {0, 90, 0, 255});
    const Vec3 corner{-20, 0, -15};
    const auto covers = [&](uint8_t threshold, float x, float z) {
        const Owned<Mesh> mesh = MakeOwned<Mesh>();
        CellMask::Cover(*mesh, mask, corner, {threshold, threshold, 0, 0});
        // Four vertices make a quad, with its low corner first and its high corner third.
        for (size_t first = 0; first < mesh->Vertices().size(); first += 4) {
            const Vec3 low = mesh->Vertices()[first].position - corner,
                       high = mesh->Vertices()[first + 2].position - corner;
            if (low.x <= x && x <= high.x && low.z <= z && z <= high.z) return true;
        }
        return false;
    };
    for (const float away : {-0.9f, 0.5f, 1.9f}) EXPECT_TRUE(covers(80, 20 + away, 15 + away)) << away;
    // The mark at (39, 3) lies in the last column, so its cover goes on as far as x 70. The first
    // column has no mark to continue.
    EXPECT_TRUE(covers(80, 70, 3)) << "beyond the eastern edge";
    EXPECT_FALSE(covers(80, 20, 3));
    EXPECT_FALSE(covers(80, -20, 15)) << "beyond the western edge";
    EXPECT_FALSE(covers(90, 20, 15)) << "not above the threshold";
}

}  // namespace
}  // namespace Engine
