#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/graphs/GraphOwner.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
namespace {

// A frame must cost the same however many graphs have run and ended.
void FrameWithIdleGraphs(benchmark::State& state) {
    const Owned<FlowGraph> graph = MakeOwned<FlowGraph>();
    for (int i = 0; i < state.range(0); ++i) {
        auto& owner = SceneObject::Create("agent").Add<GraphOwner>();
        owner.SetGraph(graph.Get());
        owner.StartGraph();
    }
    FrameLoop::Step(1.0 / 60);
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}
BENCHMARK(FrameWithIdleGraphs)->Arg(0)->Arg(1000);

}  // namespace
}  // namespace Engine
