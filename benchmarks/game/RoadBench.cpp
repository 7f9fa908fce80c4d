#include <benchmark/benchmark.h>

#include "engine/assets/Assets.h"
#include "engine/assets/ContentFolders.h"
#include "engine/assets/Template.h"
#include "engine/frame/FrameLoop.h"
#include "game/Types.h"
#include "town/roads/RoadKinds.h"

namespace Tolvar::SDK {
namespace {

// Adds a cell to the game's footpath when it has 500 cells, and rebuilds its pieces and its mesh.
void AddRoadCell(benchmark::State& state) {
    Game::RegisterGameTypes();
    Assets::SetFolders(ContentFolders::Shipped());
    Assets::Get<Template>("roads/roads")->Spawn();
    Path& path = *Path::Instance();
    std::vector<Vec2> centres;
    for (int i = 0; i < 500; ++i) centres.push_back({static_cast<float>(i % 25), static_cast<float>(i / 25)});
    path.Init(centres);

    for (auto _ : state) {
        const auto cell = MakeShared<RoadPoint>(path, Vec2{-1, 0});
        path.AddPoint(cell);
        path.ReBuild();
        path.RemovePoint(cell);
    }
    FrameLoop::Stop();
}
BENCHMARK(AddRoadCell)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
