/*
 * Measures what a frame costs when many components rest, when many routines wait, and when many
 * routines go on in each frame. A plain loop of virtual calls gives a figure to compare with. The
 * engine benchmarks fill the scene first, time only FrameLoop::Step, and stop the loop at the end
 * so that the next run starts anew.
 */
#include <benchmark/benchmark.h>

#include <memory>

#include "engine/frame/FrameLoop.h"
#include "engine/routines/Routines.h"
#include "engine/scene/Scene.h"

namespace Engine {
namespace {

class Resting final : public Component {};

class Busy final : public Component {
public:
    void OnUpdate() override { ++updates; }
    int updates = 0;
};

// What exists and does nothing must cost nothing: the two figures should be alike.
void StillTown(benchmark::State& state) {
    const auto objects = static_cast<int>(state.range(0));
    for (int i = 0; i < objects; ++i) {
        SceneObject& object = SceneObject::Create("thing");
        for (int c = 0; c < 4; ++c) object.Add<Resting>();
        // Both sizes get the same 100 busy components, so the run with 1,500 objects differs only
        // by 1,400 objects with 5,600 resting components.
        if (i < 100) object.Add<Busy>();
    }
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}
BENCHMARK(StillTown)->Arg(100)->Arg(1500);

class Walker final : public Component {
public:
    Routine<> Walk(double restSeconds) {
        // The routine never ends by itself, so the number of routines stays the same during the
        // measurement.
        for (;;) co_await Seconds(restSeconds);
    }
};

void RunThousandRoutines(benchmark::State& state, double restSeconds) {
    for (int i = 0; i < 1000; ++i) {
        auto& walker = SceneObject::Create("walker").Add<Walker>();
        walker.Start(walker.Walk(restSeconds));
    }
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}
// A rest of 1e9 seconds is over 31 years, so no routine wakes during the run.
void ThousandWaitingRoutines(benchmark::State& state) { RunThousandRoutines(state, 1e9); }
BENCHMARK(ThousandWaitingRoutines);
void ThousandRoutinesGoingOn(benchmark::State& state) { RunThousandRoutines(state, 0); }
BENCHMARK(ThousandRoutinesGoingOn);

struct Called {
    virtual ~Called() = default;
    virtual void Call() { ++calls; }
    int calls = 0;
};

void TwoThousandVirtualCalls(benchmark::State& state) {
    std::vector<std::unique_ptr<Called>> all;
    for (int i = 0; i < 1000; ++i) all.push_back(std::make_unique<Called>());
    for (auto _ : state) {
        for (int round = 0; round < 2; ++round) {
            for (const auto& called : all) {
                // Hides the pointer from the optimiser, which could otherwise see the type and
                // drop the virtual call.
                benchmark::DoNotOptimize(called.get());
                called->Call();
            }
        }
    }
}
BENCHMARK(TwoThousandVirtualCalls);

}  // namespace
}  // namespace Engine
