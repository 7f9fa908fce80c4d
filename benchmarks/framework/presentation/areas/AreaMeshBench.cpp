#include <benchmark/benchmark.h>

#include <chrono>

#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/Fields.h"
#include "presentation/areas/TiledAreaBase.h"

namespace Tolvar::SDK {
namespace {

constexpr int Side = 48;

/// An area of 48 × 48 cells with some holes, and a pattern for each type of cell.
class LargeArea {
public:
    explicit LargeArea(const char* optimization) {
        ValueMap patterns;
        for (int type = 0; type <= 20; ++type) patterns.Set(std::to_string(type), MakeShared<ValueMap>());
        FieldContext context;
        ReadFields(area,
                   {{"optimizeCenter", optimization},
                    {"optimizeSides", optimization},
                    {"patterns", MakeShared<ValueMap>(patterns)}},
                   context);
        area.UpdateGrid({}, Side, Side);
        for (int i = 0; i < Side * Side; ++i) {
            if (i * i % 31 != 5) cells.push_back(i);
        }
    }
    ~LargeArea() { FrameLoop::Stop(); }

    TiledAreaBase& area = SceneObject::Create("area").Add<TiledAreaBase>();
    std::vector<int> cells;
};

void Build(benchmark::State& state, const char* optimization) {
    LargeArea large(optimization);
    for (auto _ : state) {
        large.area.Apply(large.cells);
        Tracked::FreeTheDead();  // the old mesh, as at the end of a frame
    }
}

void AreaMesh(benchmark::State& state) { Build(state, "OptimizedSimple"); }
BENCHMARK(AreaMesh)->Unit(benchmark::kMicrosecond);

/// The plain way: a quad for each cell.
void AreaMeshCellByCell(benchmark::State& state) { Build(state, "Tiled"); }
BENCHMARK(AreaMeshCellByCell)->Unit(benchmark::kMicrosecond);

/// The time is that of the slowest frame until the new mesh shows.
void AreaMeshAfterOneCellHasChanged(benchmark::State& state) {
    LargeArea large("OptimizedSimple");
    large.area.Apply(large.cells);
    const int changing = large.cells.back();
    for (auto _ : state) {
        if (large.cells.back() == changing) {
            large.cells.pop_back();
        } else {
            large.cells.push_back(changing);
        }
        const Ref<Mesh> old = large.area.Filter().GetMesh();
        double slowest = 0;
        for (bool isFirst = true; old; isFirst = false) {
            const auto start = std::chrono::steady_clock::now();
            if (isFirst) large.area.ApplySoft(large.cells);
            FrameLoop::Step(1.0 / 60);
            slowest =
                std::max(slowest, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        }
        state.SetIterationTime(slowest);
    }
}
BENCHMARK(AreaMeshAfterOneCellHasChanged)->Unit(benchmark::kMicrosecond)->UseManualTime();

}  // namespace
}  // namespace Tolvar::SDK
