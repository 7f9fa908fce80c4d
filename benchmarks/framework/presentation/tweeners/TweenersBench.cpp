/*
 * Compares the frame cost of fifty idle objects with that of fifty objects under two kinds of
 * tweener. RunFrames creates the objects, lets the given function equip each one, and times only
 * the steps that follow.
 */
#include <benchmark/benchmark.h>

#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "presentation/tweeners/FloatLinearTweener.h"
#include "presentation/tweeners/TweenScale.h"

namespace Tolvar::SDK {
namespace {

constexpr int Count = 50;

/// Measures a frame with `Count` objects, after `add` has set up each of them.
template<class F>
void RunFrames(benchmark::State& state, F&& add) {
    for (int i = 0; i < Count; ++i) add(SceneObject::Create("thing"));
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
    FrameLoop::Stop();
}

// The baseline: what the other two take beyond this is the price of their tweeners.
void FiftyThingsAtRest(benchmark::State& state) {
    RunFrames(state, [](SceneObject&) {});
}
BENCHMARK(FiftyThingsAtRest)->Unit(benchmark::kMicrosecond);

void FiftyScaleTweens(benchmark::State& state) {
    RunFrames(state, [](SceneObject& thing) {
        TweenScaleSquash::Begin(thing, 2, {1, 1, 1}, {{1, 1, 1}, {1.05f, 0.95f, 1.05f}, {1, 1, 1}});
    });
}
BENCHMARK(FiftyScaleTweens)->Unit(benchmark::kMicrosecond);

void FiftyFloatTweeners(benchmark::State& state) {
    RunFrames(state, [](SceneObject& thing) {
        auto& tweener = thing.Add<FloatLinearTweener>();
        // Capturing `thing` by reference outlives this call, because it refers to the scene object
        // itself and not to the parameter.
        tweener.Set(0, 0, 1e9f, 1, 1, Action<float>(&thing, [&thing](float x) { thing.SetLocalPosition({x, 0, 0}); }));
        tweener.PlayForward();
    });
}
BENCHMARK(FiftyFloatTweeners)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
