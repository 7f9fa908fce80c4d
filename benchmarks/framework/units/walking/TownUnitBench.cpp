/*
 * Times path finding, mesh updates and walking units on one generated town. Each benchmark calls
 * BuildWalkableTown first, which places the houses, builds the surface and forces the mesh to be
 * complete, so that this work stays out of the timed loops. They then query a path, move an
 * obstacle, rebuild the mesh over several frames, or let walkers roam, and stop the frame loop at
 * the end.
 */
#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/frame/FrameLoop.h"
#include "engine/navigation/NavObstacle.h"
#include "engine/navigation/NavSurface.h"
#include "engine/scene/SceneObject.h"
#include "units/walking/TownUnit.h"

namespace Tolvar::SDK {
namespace {

// Centred on the origin, so the ground reaches from -32 to 32 on both axes.
const std::vector<NavBox> TownGround{{{}, {64, 0, 64}}};

/// Builds the mesh of a town of 64 x 64 cells with 144 houses.
NavSurface& BuildWalkableTown() {
    for (int i = 0; i < 144; ++i) {
        // A grid of 12 by 12 with a spacing of 5, in which i % 3 shifts neighbours by 0, 1 or 2
        // along z. House 13 stands at x = 5 - 28 = -23 and z = 5 - 28 + 1 = -22.
        const Vec3 place{static_cast<float>(i % 12 * 5 - 28), 0, static_cast<float>(i / 12 * 5 - 28 + i % 3)};
        SceneObject::Create("house").Add<NavObstacle>().SetBox(place, {2, 1, 2});
    }
    auto& surface = SceneObject::Create("surface").Add<NavSurface>();
    surface.SetData(surface.Build(TownGround));
    Navigation::Nearest({}, 1);  // The first query builds the whole mesh.
    return surface;
}

void PathAcrossTown(benchmark::State& state) {
    BuildWalkableTown();
    NavPath path;
    for (auto _ : state) benchmark::DoNotOptimize(Navigation::FindPath({-31, 0, -31}, {31, 0, 31}, path));
    FrameLoop::Stop();
}
BENCHMARK(PathAcrossTown)->Unit(benchmark::kMicrosecond);

/// A frame in which a building moves on the corner of four tiles.
void FrameWithMovedBuilding(benchmark::State& state) {
    BuildWalkableTown();
    SceneObject& house = SceneObject::Create("moved");
    house.Add<NavObstacle>().SetBox({}, {3, 1, 3});
    for (auto _ : state) {
        // Switches x between 1 and 0, so the obstacle really moves in each frame.
        house.SetPosition({1 - house.Position().x, 0, 0});
        FrameLoop::Step(1.0 / 60);
    }
    FrameLoop::Stop();
}
BENCHMARK(FrameWithMovedBuilding)->Unit(benchmark::kMicrosecond);

/// The longest frame of a rebuild, including the first, which paints one box for each of the town's cells.
void LongestFrameOfMeshRebuild(benchmark::State& state) {
    NavSurface& surface = BuildWalkableTown();
    std::vector<NavBox> boxes = TownGround;
    for (int i = 0; i < 64 * 64; ++i) {
        const Vec3 middle{static_cast<float>(i % 64) - 31.5f, 0, static_cast<float>(i / 64) - 31.5f};
        // 64 is a multiple of 8, so the cells with the value 2 form stripes along z, one in every
        // eight columns.
        boxes.push_back({middle, {1, 0, 1}, i % 8 == 0 ? 2 : 0});
    }
    using Clock = std::chrono::steady_clock;
    for (auto _ : state) {
        std::chrono::duration<double> longest{};
        // Taken before the rebuild starts, so that the first frame includes the cost of starting
        // it.
        Clock::time_point begin = Clock::now();
        for (const auto rebuild = surface.Start(surface.BuildGradually(boxes)); rebuild.IsRunning();) {
            FrameLoop::Step(1.0 / 60);
            const Clock::time_point end = Clock::now();
            // The exchange makes this end the next beginning, which leaves no gap between the
            // measured frames.
            longest = std::max<std::chrono::duration<double>>(longest, end - std::exchange(begin, end));
        }
        state.SetIterationTime(longest.count());
    }
    FrameLoop::Stop();
}
// The number of iterations is fixed because the reported time is one frame of a whole rebuild.
// Left to itself, the library would repeat until those short times add up.
BENCHMARK(LongestFrameOfMeshRebuild)->UseManualTime()->Iterations(10)->Unit(benchmark::kMicrosecond);

void TwoHundredNavigatingWalkers(benchmark::State& state) {
    BuildWalkableTown();
    for (int i = 0; i < 200; ++i) {
        auto& unit = SceneObject::Create("walker").Add<TownUnit>();
        unit.WaitMin = unit.WaitMax = 0;
        unit.MoveAround({}, {60, 60});
    }
    // 1200 frames are 20 seconds of game time.
    for (int i = 0; i < 1200; ++i) FrameLoop::Step(1.0 / 60);  // Let them spread out.
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}
BENCHMARK(TwoHundredNavigatingWalkers)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
