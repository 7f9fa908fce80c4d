#include <benchmark/benchmark.h>

#include <cmath>

#include "Allocations.h"
#include "core/config/DataManager.h"
#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/drawing/Camera.h"
#include "engine/frame/FrameLoop.h"
#include "engine/types/Fields.h"
#include "engine/values/ValueMap.h"
#include "gui/binding/BDValues.h"
#include "gui/binding/BindText.h"

namespace Tolvar::SDK {
namespace {

class ScoreRow final : public Component {
public:
    static void Describe(TypeBuilder<ScoreRow>& type) { type.Base<Component>().Property("Score", &ScoreRow::score); }

    BDNumber score;
};

SceneObject& AddScoreCanvas() {
    Assets::Add("DataManager", MakeOwned<DataManager>());  // otherwise each formatted number looks for the file again
    SceneObject& root = SceneObject::Create("canvas");
    root.Add<Canvas>().SetCamera(&SceneObject::Create("eye").Add<Camera>());
    return root;
}

/// Adds a closed window with `rows` labels, each bound to its own number.
SceneObject& AddScoreWindow(SceneObject& root, int rows) {
    SceneObject& window = SceneObject::Create("window", &root);
    window.SetActive(false);
    for (int i = 0; i < rows; ++i) {
        SceneObject& row = SceneObject::Create("row", &window);
        row.Add<ScoreRow>();
        row.Add<Label>();
        FieldContext context;
        ReadFields(row.Add<BindNumber>(), {{"path", "Score"}}, context);
    }
    return window;
}

/// The time must not depend on the number of other bindings in the window.
void ChangeOneBoundValue(benchmark::State& state) {
    SceneObject& window = AddScoreWindow(AddScoreCanvas(), static_cast<int>(state.range(0)));
    window.SetActive(true);
    BDNumber& score = window.FindBelow<ScoreRow>()->score;
    int next = 0;
    const size_t before = CountAllocations();
    for (auto _ : state) score.SetValue(std::pow(7, ++next % 12));  // both full and abbreviated numbers
    const auto allocations = static_cast<double>(CountAllocations() - before);
    state.counters["allocations"] = {allocations, benchmark::Counter::kAvgIterations};
    FrameLoop::Stop();
}
BENCHMARK(ChangeOneBoundValue)->Arg(1)->Arg(200);

void OpenAndCloseWindowOf200Bindings(benchmark::State& state) {
    SceneObject& window = AddScoreWindow(AddScoreCanvas(), 200);
    for (auto _ : state) {
        window.SetActive(true);
        window.SetActive(false);
    }
    FrameLoop::Stop();
}
BENCHMARK(OpenAndCloseWindowOf200Bindings)->Unit(benchmark::kMicrosecond);

/// A whole frame without drawing. Each window has 50 bound labels.
void FrameWithClosedWindows(benchmark::State& state) {
    SceneObject& root = AddScoreCanvas();
    for (int i = 0; i < state.range(0); ++i) AddScoreWindow(root, 50);
    for (auto _ : state) FrameLoop::Step(0.016);
    FrameLoop::Stop();
}
BENCHMARK(FrameWithClosedWindows)->Arg(0)->Arg(85)->Unit(benchmark::kMicrosecond);

/// Copies 85 windows of 50 bound labels and activates each once, as the start of the game does. Parsing their files
/// isn't included.
void CopyAndInitialise85Windows(benchmark::State& state) {
    SceneObject& root = AddScoreCanvas();
    const SceneObject& original = AddScoreWindow(root, 50);
    for (auto _ : state) {
        SceneObject& windows = SceneObject::Create("windows", &root);
        for (int i = 0; i < 85; ++i) {
            SceneObject& window = original.Copy(&windows);
            window.SetActive(true);
            window.SetActive(false);
        }
        state.PauseTiming();
        windows.DestroyNow();
        FrameLoop::Step(0.016);
        state.ResumeTiming();
    }
    FrameLoop::Stop();
}
BENCHMARK(CopyAndInitialise85Windows)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Tolvar::SDK
