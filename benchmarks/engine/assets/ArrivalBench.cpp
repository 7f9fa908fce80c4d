/*
 * Times how long views and a whole scene take to appear, both from assets that are already loaded
 * and from assets that are unloaded first. Town writes a house template and a scene that refers to
 * it into a temporary folder, points Assets there and cleans up when it goes. Each benchmark makes
 * its Town before the timed loop, and clears away what an iteration made while the clock is
 * paused.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <filesystem>

#include "engine/assets/Assets.h"
#include "engine/assets/Template.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/Types.h"

namespace Engine {
namespace {

/// Content with a view of a house, of 10 objects and 25 components, and a town of 150 of them.
class Town {
public:
    Town() : folder(std::filesystem::temp_directory_path() / "town-bench") {
        RegisterEngineTypes();
        std::string parts, houses;
        for (int i = 0; i < 9; ++i) {
            // Doubled braces come out of fmt as single ones. The first five parts get a SortGroup
            // as a third component, so the nine parts have 9 * 2 + 5 = 23, and the two on the root
            // make 25.
            parts += fmt::format(
                R"({}{{ "key": "part{}", "name": "part", "position": [{}, 0, 1], "components": [
                    {{ "type": "SpriteView", "order": {}, "color": "#ff8000", "size": [1, 2] }},
                    {{ "type": "BoxShape", "center": [0, 1, 0], "size": [1, 2, 1] }}{} ] }})",
                i > 0 ? "," : "", i, i, i, i < 5 ? R"(, { "type": "SortGroup" })" : "");
        }
        for (int i = 0; i < 150; ++i) {
            // Twelve houses stand in a row: number 13 is at x 1, z 1. Each changes the order of
            // part3 from 3 to 5, so spawning the scene includes applying an override.
            houses +=
                fmt::format(R"({}{{ "template": "house", "position": [{}, 0, {}], "set": {{ "#part3.order": 5 }} }})",
                            i > 0 ? "," : "", i % 12, i / 12);
        }
        Write("house.json", R"({ "object": { "components": [ { "type": "SortGroup" }, { "type": "BoxShape" } ],
                                 "children": [)" +
                                parts + "] } }");
        Write("scenes/town.json", R"({ "object": { "children": [)" + houses + "] } }");
        Assets::SetFolders(folder);
        Scenes::Create("empty");
    }
    ~Town() {
        FrameLoop::Stop();
        std::filesystem::remove_all(folder);
    }

private:
    void Write(const std::string& file, const std::string& text) const {
        Files::MakeFolder((std::filesystem::path(folder) / file).parent_path());
        Files::Write(folder + "/" + file, text);
    }

    std::string folder;
};

void SpawnFiveViews(benchmark::State& state) {
    const Town town;
    const Ref<Template> house = Assets::Get<Template>("house");
    std::vector<SceneObject*> made;
    for (auto _ : state) {
        for (int i = 0; i < 5; ++i) made.push_back(&house->Spawn({.position = Vec3{1, 0, 2}}));
        state.PauseTiming();
        // Without this, views would pile up and later iterations would run in a fuller scene.
        for (SceneObject* view : made) view->DestroyNow();
        made.clear();
        FrameLoop::Step(1.0 / 60);
        state.ResumeTiming();
    }
}

void ReadFiveViews(benchmark::State& state) {
    const Town town;
    for (auto _ : state) {
        for (int i = 0; i < 5; ++i) {
            // Unloading before each Get keeps the later ones from being served by the template
            // that is already there.
            Assets::Unload("house");
            benchmark::DoNotOptimize(Assets::Get<Template>("house"));
        }
        state.PauseTiming();
        FrameLoop::Step(1.0 / 60);
        state.ResumeTiming();
    }
}

void LoadTown(benchmark::State& state) {
    const Town town;
    for (auto _ : state) {
        // Argument 0 keeps the scene asset between iterations, 1 drops it. The house template
        // isn't unloaded here in either case.
        if (state.range(0) != 0) Assets::Unload("scenes/town");
        const Ref<Scene> scene = Scenes::Load("town");
        state.PauseTiming();
        Scenes::Unload(*scene);
        FrameLoop::Step(1.0 / 60);
        state.ResumeTiming();
    }
}

BENCHMARK(SpawnFiveViews)->Name("Arrival/FiveViews")->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadFiveViews)->Name("Arrival/FiveViewsFromTheFile")->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadTown)->Name("Arrival/TownAgain")->Arg(0)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadTown)->Name("Arrival/TownFromTheFile")->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
