/*
 * Times frames in which bursts of six particles fly to resource counters. The setup writes three
 * templates to a temporary folder, spawns the interface once and then a flight and a counter for
 * each group of six items, so that neither loading nor spawning is timed. Within the loop a burst
 * starts on every 80th frame, each hit steps its counter, and the frames between only advance what
 * is in the air.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "gui/indicators/ResourceIndicator.h"
#include "itemgui/flights/AttractedParticles.h"
#include "itemgui/Types.h"

namespace Tolvar::SDK {
namespace {

constexpr const char* Flight = R"({"object": {"components": [
    {"type": "Particles", "playOnEnable": false, "inWorld": true, "life": [1, 1]},
    {"type": "AttractedParticles", "emissionDelayCurve": 1,
     "attractionPowerCurve": [[0.3, 0], [0.65, 0.05], [0.95, 0.25], [1.05, 1]]}]}})";
constexpr const char* Interface = R"({"object": {
    "components": [{"type": "Canvas", "camera": "#eye"}, {"type": "GUIManager", "canvasCamera": "#eye"}],
    "children": [{"components": [{"type": "Camera", "key": "eye"}]},
                 {"tag": "MainCamera", "components": [{"type": "Camera"}]}]}})";
constexpr const char* Counter = R"({"object": {"components": [
    {"type": "Rect"}, {"type": "ResourceIndicator", "key": "counter", "label": "#label", "icon": "#icon"}],
    "children": [{"components": [{"type": "Label", "key": "label"}]}, {"components": [{"type": "Image", "key": "icon"}]}]}})";

/// Measures a frame, without drawing, while the given number of items fly to their counters, six to each.
void FlyingItems(benchmark::State& state) {
    RegisterItemGuiTypes();
    const std::string folder = std::filesystem::temp_directory_path() / "flights-bench";
    Files::MakeFolder(folder);
    Files::Write(folder + "/interface.json", Interface);
    Files::Write(folder + "/flight.json", Flight);
    Files::Write(folder + "/counter.json", Counter);
    Assets::SetFolders(folder);
    // Written as files before SetFolders and fetched by file name without the extension. The
    // counters later become children of this root, which carries the canvas.
    SceneObject &root = Assets::Get<Template>("interface")->Spawn(), &bakery = SceneObject::Create("bakery");

    struct Way {
        Ref<AttractedParticles> flight;
        Ref<ResourceIndicator> counter;
    };
    std::vector<Way> ways;
    // 60 items give 10 pairs of flight and counter. With 0 there are none, which shows what the
    // bare interface costs.
    for (int i = 0; i < state.range(0) / 6; ++i) {
        ways.push_back({Assets::Get<Template>("flight")->Spawn().Find<AttractedParticles>(),
                        Assets::Get<Template>("counter")->Spawn({.parent = &root}).Find<ResourceIndicator>()});
    }
    int frames = 0, total = 0;
    for (auto _ : state) {
        // True on frames 0, 80, 160 and so on. 80 frames of 1/64 s are 1.25 s, longer than a
        // particle's life of 1 s, so one burst is over before the next begins.
        if (frames++ % 80 == 0) {
            total += 6;
            for (const auto& [flight, counter] : ways) {
                // The lambda copies both references, since the hits come in later frames, when the
                // loop's own names are gone.
                const Action<bool> arrive(flight.Get(), [flight, counter] { counter->AnimationStep(flight); });
                counter->AnimationStart(flight, total,
                                        flight->Play(nullptr, 6, &bakery, &counter->target(), {.onHit = arrive}));
            }
        }
        FrameLoop::Step(1.0 / 64);
    }
    GUIManager::Reset();
    FrameLoop::Stop();
    std::filesystem::remove_all(folder);
}
BENCHMARK(FlyingItems)->Arg(0)->Arg(60)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
