/*
 * Measures how long a player's large town takes to load, how long the longest frame of that load
 * is, and what a frame costs once the town stands. Town writes the entity database and the house
 * view to a temporary folder, sets up the scene objects that the load needs, and composes a saved
 * profile as JSON text. Load hands that profile to the Player and steps frames until
 * PlayerEntities reports that it has finished. One Town can be loaded again and again, as the
 * profile is kept.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "core/config/SceneData.h"
#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/assets/Assets.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scene.h"
#include "engine/types/Fields.h"
#include "engine/values/Json.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/Types.h"
#include "player/profile/Player.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {
namespace {

constexpr int Entities = 1500, Producing = 200;

/// A player with a house on every second cell of a large map, where some are at work.
class Town {
public:
    Town() {
        RegisterEntityTypes();
        Files::MakeFolder(folder + "/views");
        Files::Write(folder + "/DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["entities"]})");
        Files::Write(
            folder + "/entities.json",
            R"({"type": "Tolvar.SDK.EntityDatabase", "records": {"house": {"id": 1, "view": "views/house"}}})");
        Files::Write(folder + "/views/house.json", R"({"object": {"name": "house", "children": [
            {"name": "picture", "components": [{"type": "Billboard"}, {"type": "SpriteView"}]},
            {"name": "shadow", "components": [{"type": "SpriteView", "sortingLayer": "Ground"}]}]}})");
        Assets::SetFolders(folder);
        SceneObject::Create("core").Add<Delay>();
        // Must exist before the job text below is made, which reads Clocks::time.
        SceneObject::Create("clocks").Add<Clocks>();
        FieldContext context;
        // ReadFields sets the fields by name, as if they came from a file.
        ReadFields(SceneObject::Create("scene").Add<SceneData>(), {{"key", "town"}}, context);
        SceneObject& camera = SceneObject::Create("camera");
        camera.SetTag("MainCamera");
        camera.SetRotation(Quaternion::Euler({45, 45, 0}));
        camera.Add<Camera>();
        ReadFields(SceneObject::Create("map").Add<Map>(), {{"size", Json::Read("[96, 96]")}}, context);
        Player::OutLockOnStartLoading.Add([] { return true; });
        SceneObject::Create("player").Add<Player>();
        Player::CanSave.Add([](bool& canSave) {
            canSave = false;
            return std::string();
        });

        constexpr int Day = 24 * 3600;
        // The job's first time lies a day ahead of the clock, far beyond the length of a run. The
        // text ends with a comma because it is put before another field.
        const std::string job =
            fmt::format(R"("cm":{{"JOB":{{"jb":[{{"i":-1,"t":{},"l":{}}}]}}}},)", Clocks::time + Day, Day);
        std::string list;
        for (int i = 0; i < Entities; ++i) {
            // There are 48 houses in a row, two cells apart, so x goes from -47.5 to 46.5. House
            // 49 is at x -45.5, z -45.5. The 1,500 houses fill 31 rows and 12 places of the next.
            // The ids are even, from 20 to 3018, and the first 200 houses get the job.
            list += fmt::format(R"({}{{"eId":{},"sId":1,"st":3,"x":{},"z":{},{}"IsComp":true}})", i > 0 ? "," : "",
                                2 * (10 + i), i % 48 * 2 - 47.5, i / 48 * 2 - 47.5, i < Producing ? job : "");
        }
        profile["en"] = R"({"stlist":[],"v":5})";
        profile["en_town"] = fmt::format(R"({{"max":{},"list":[{}],"rem":[],"fid":[],"v":5}})", 10 + Entities, list);
        profile["ver"] = "1.5";
        profile["sver"] = "2";
    }
    ~Town() {
        FrameLoop::Stop();
        std::filesystem::remove_all(folder);
    }

    /// The longest frame in milliseconds.
    double Load() {
        using Clock = std::chrono::steady_clock;
        bool isLoaded = false;
        // The handler refers to a local variable, so it must be gone before this method returns.
        // Clear does that below, and also keeps handlers from adding up over repeated loads.
        PlayerEntities::OnLoaded.Add(Player::Current().Get(), [&isLoaded] { isLoaded = true; });
        Player::Current()->LoadProfile(profile);
        double longest = 0;
        while (!isLoaded) {
            // Only the frames are timed here. What LoadProfile does before it returns counts in
            // the benchmark's total but not in the longest frame.
            const auto start = Clock::now();
            FrameLoop::Step(1.0 / 60);
            longest = std::max(longest, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
        }
        PlayerEntities::OnLoaded.Clear();
        return longest;
    }

private:
    DeviceStandIn device{{.version = "1.5"}};
    std::string folder = std::filesystem::temp_directory_path() / "town-bench";
    ProfileDictionary profile;
};

void LoadTown(benchmark::State& state) {
    Town town;
    double longest = 0;
    for (auto _ : state) longest = std::max(longest, town.Load());
    const auto isShown = [](const EntityBase& entity) { return static_cast<bool>(entity.ViewObject()); };
    // Counts only entities that have a view object, so a load that left houses without a picture
    // would fail the run.
    if (PlayerEntities::Current()->FindAll(isShown).size() != Entities) state.SkipWithError("not all were there");
    state.counters["longest frame, ms"] = longest;
}
BENCHMARK(LoadTown)->Unit(benchmark::kMillisecond);

void FrameOfTown(benchmark::State& state) {
    Town town;
    // Loaded before the loop, so the figure is for frames of the finished town alone.
    town.Load();
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
}
BENCHMARK(FrameOfTown);

}  // namespace
}  // namespace Tolvar::SDK
