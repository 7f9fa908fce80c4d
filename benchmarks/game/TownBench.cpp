#include <benchmark/benchmark.h>
#include <epoxy/gl.h>
#include <unistd.h>

#include <chrono>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Allocations.h"
#include "core/data/PlayerPrefs.h"
#include "engine/assets/ContentFolders.h"
#include "engine/assets/Template.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/gpu/Pass.h"
#include "engine/gpu/Window.h"
#include "engine/log/Log.h"
#include "engine/time/WallClock.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/registry/PlayerEntities.h"
#include "exploring/guidance/PathIndicator.h"
#include "game/boot/Preloader.h"
#include "game/Run.h"
#include "gathering/clickers/ClickerObject.h"
#include "gathering/collectables/DiggerEntities.h"
#include "gui/windows/GUIManager.h"
#include "interior/rooms/InteriorController.h"
#include "interior/views/InteriorView.h"
#include "interior/windows/UIInteriorWindow.h"
#include "items/records/ItemDatabase.h"
#include "orders/boards/EntityDelivery.h"
#include "orders/windows/UIOrdersInterface.h"
#include "player/profile/Player.h"
#include "player/scenes/PlayerSceneManager.h"
#include "units/animals/EntityAnimal.h"
#include "world/camera/GameCamera.h"
#include "world/map/Map.h"

namespace Tolvar::SDK {

namespace {

constexpr size_t Entities = 1500;
constexpr int Producing = 200, Walking = 50;

/// The shipped game. Without a window, its frames do everything but draw.
class RunningTown {
public:
    RunningTown() { Restart(); }
    /// Starts from a copy of the store in `playedFolder`, a day after a script would have begun to play it.
    explicit RunningTown(const std::string& playedFolder) {
        std::filesystem::copy(playedFolder, folder);
        clock.ticks += 86'400 * DateTime::TicksPerSecond;
        WallClock::Set({clock, 0, false});
        Restart();
    }
    ~RunningTown() {
        run = nullptr;
        std::filesystem::remove_all(folder);
    }

    void Restart() {
        run = nullptr;
        Log::SetFilter([](const LogMessage& message) { return message.kind >= LogMessage::Kind::Error; });
        Time([this] {
            run = std::make_unique<Game::Run>(Game::RunSettings{
                .contentFolders = ContentFolders::Shipped(), .storeFolder = folder, .startsLessons = false});
        });
    }
    void Step() {
        clock.ticks += DateTime::TicksPerSecond / 60;
        WallClock::Set({clock, 0, false});
        Time([this] {
            run->Step(1.0 / 60);
            // Without a display, nothing else makes the driver finish the picture.
            const Gpu::Window* const window = Gpu::Window::Current();
            if (window != nullptr && window->IsRasterising()) glFinish();
        });
    }
    void StepUntilPlayable() {
        while (!Player::Current() || !Type::Of<Preloader>().Living().empty() || PlayerEntities::Loading()) Step();
    }

    /// Adds trees and working houses until the town has 1,500 entities, and 50 more walkers.
    void Grow() {
        StepUntilPlayable();
        const EntityDatabase& kinds = *EntityDatabase::Instance();
        const int bread = ItemDatabase::Instance()->Get("bread")->ID();
        for (int i = 0; PlayerEntities::Current()->GetEntities().size() < Entities; ++i) {
            const Vec3 place{static_cast<float>(i % 40) * 1.5f - 29.5f, 0, static_cast<float>(i / 40) * 1.5f - 27.5f};
            const bool produces = i % 6 == 0 && i / 6 < Producing;
            const Ref<EntityBase> entity = EntityBase::Create(kinds.Get(produces ? "bakery" : "oak"), place);
            if (produces) entity->GetData<ComponentJobQueueData>()->AddJob(1'000'000, bread, 1);
        }
        for (int i = 0; i < Walking; ++i) {
            Assets::Get<Template>("units/sheep")
                ->Spawn({.position = Vec3{static_cast<float>(i % 10) * 2 - 4, 0, static_cast<float>(i / 10) * 2 - 4}});
        }
        for (int frame = 0; frame < 600; ++frame) Step();
    }

    double longestFrame = 0;  // in milliseconds

    template<class F>
    void Time(F work) {
        const auto start = std::chrono::steady_clock::now();
        work();
        longestFrame = std::max(
            longestFrame, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }

private:
    std::string folder = std::filesystem::temp_directory_path() / ("town-bench-" + std::to_string(getpid()));
    DeviceStandIn device{{.version = "1.0"}};
    DateTime clock = DateTime::FromUnix(1'780'308'000);
    std::unique_ptr<Game::Run> run;
};

void FrameOfLargeTownBeforeDrawing(benchmark::State& state) {
    RunningTown town;
    town.Grow();
    const size_t before = CountAllocations();
    for (auto _ : state) town.Step();
    state.counters["allocations"] = {static_cast<double>(CountAllocations() - before),
                                     benchmark::Counter::kAvgIterations};
}
BENCHMARK(FrameOfLargeTownBeforeDrawing)->Unit(benchmark::kMillisecond)->Iterations(3000);

void TravelTo(RunningTown& game, const std::string& scene) {
    PlayerSceneManager::Load(scene);
    do {
        game.Step();
    } while (PlayerSceneManager::Phase() != PlayerSceneManager::LoadingPhase::Loaded || PlayerEntities::Loading());
}

/// Returns the store that the story's script has left, or null. `./bench` plays that script first.
const char* PlayedStore(benchmark::State& state) {
    const char* folder = std::getenv("TOWN_PLAYED_STORE");
    if (folder == nullptr) state.SkipWithError("TOWN_PLAYED_STORE is not set: run ./bench");
    return folder;
}

double ResidentMegabytes() {
    double totalPages = 0, residentPages = 0;
    std::ifstream("/proc/self/statm") >> totalPages >> residentPages;
    return residentPages * getpagesize() / (1 << 20);
}

// The town at the end of the story (0), and that town filled to 1,500 entities (1). The frames are sorted and batched,
// but not rasterised, and one of them saves. The budgets are 1 ms, 16 ms for the longest frame, and 40 draw calls,
// which are counted as for a graphics card. Only frames in which an object or a routine begins or ends may allocate.
// These are recognised by their changed number.
void FrameOfPlayedTown(benchmark::State& state) {
    const char* store = PlayedStore(state);
    if (store == nullptr) return;
    Gpu::Window window({.visible = false, .joinsTextures = true});
    window.SetRasterising(false);
    RunningTown town(store);
    town.StepUntilPlayable();
    if (state.range(0) == 1) town.Grow();
    for (int frame = 0; frame < 600; ++frame) town.Step();
    town.longestFrame = 0;
    int allocatingFrames = 0, quietFrames = 0, allocatingQuietFrames = 0;
    town.Time([] { Player::Current()->Save(); });
    for (auto _ : state) {
        const size_t before = CountAllocations();
        const int objects = Tracked::Count();
        town.Step();
        const bool allocates = CountAllocations() != before, isQuiet = Tracked::Count() == objects;
        allocatingFrames += allocates ? 1 : 0;
        quietFrames += isQuiet ? 1 : 0;
        allocatingQuietFrames += allocates && isQuiet ? 1 : 0;
    }
    state.counters["share of frames that allocate"] = {static_cast<double>(allocatingFrames),
                                                       benchmark::Counter::kAvgIterations};
    state.counters["share of quiet frames"] = {static_cast<double>(quietFrames), benchmark::Counter::kAvgIterations};
    state.counters["quiet frames that allocate"] = allocatingQuietFrames;
    state.counters["longest frame, ms"] = town.longestFrame;
    const auto callsBefore = Gpu::Pass::CallsSoFar();
    window.SetRasterising(true);
    town.Step();
    state.counters["draw calls"] = static_cast<double>(Gpu::Pass::CallsSoFar() - callsBefore);
}
BENCHMARK(FrameOfPlayedTown)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(3000);

// The same town drawn at 1280 x 720, still (0) and while the camera moves (1). The wall time is what the player sees.
// In software, the budget is 16 ms, and the processor time of all threads must stay below that too.
void DrawnFrameOfPlayedTown(benchmark::State& state) {
    const char* store = PlayedStore(state);
    if (store == nullptr) return;
    Gpu::Window window({.visible = false});
    window.SetRasterising(false);
    RunningTown town(store);
    town.StepUntilPlayable();
    for (int frame = 0; frame < 600; ++frame) town.Step();
    window.SetRasterising(true);
    for (int frame = 0; frame < 60; ++frame) town.Step();
    town.longestFrame = 0;
    for (int frame = 0; auto _ : state) {
        constexpr float CellsPerFrame = 0.1f;
        const float way = static_cast<float>(std::abs(frame++ % 200 - 100)) * CellsPerFrame;
        if (state.range(0) == 1) GameCamera::Instance()->ShowInstant({way, 0, 0});
        town.Step();
    }
    state.counters["longest frame, ms"] = town.longestFrame;
}
BENCHMARK(DrawnFrameOfPlayedTown)
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(300)
    ->MeasureProcessCPUTime()
    ->UseRealTime();

// From the start of the run until the played town can be used, without rasterising. The budget is 2 s of processor
// time.
void StartPlayedTown(benchmark::State& state) {
    const char* store = PlayedStore(state);
    if (store == nullptr) return;
    for (auto _ : state) {
        Gpu::Window window({.visible = false});
        window.SetRasterising(false);
        RunningTown(store).StepUntilPlayable();
    }
}
BENCHMARK(StartPlayedTown)->Unit(benchmark::kMillisecond)->Iterations(1)->MeasureProcessCPUTime();

// The longest frame of a start (0), once the boot screen has gone, and of trips to the island (1), the zoo (2) and back
// to the town (3), with drawing. Each is made three times. The budget is 50 ms.
void LongestFrameOfTravel(benchmark::State& state) {
    const char* const places[] = {"town", "island", "zoo", "town"};
    const char* store = PlayedStore(state);
    if (store == nullptr) return;
    const Gpu::Window window({.visible = false});
    RunningTown game(store);
    for (auto _ : state) {
        game.Restart();
        game.StepUntilPlayable();
        game.longestFrame = 0;
        for (int64_t i = 1; i <= state.range(0); ++i) {
            game.longestFrame = 0;
            TravelTo(game, places[i]);
        }
        for (int frame = 0; frame < 120; ++frame) game.Step();
        state.counters["longest frame, ms"] = std::max(state.counters["longest frame, ms"].value, game.longestFrame);
    }
}
BENCHMARK(LongestFrameOfTravel)->DenseRange(0, 3)->Unit(benchmark::kMillisecond)->Iterations(3)->UseRealTime();

// Fifty round trips, each to the island, the zoo and the town, with one rasterised frame in every scene so that its
// textures are in memory. The budget is 350 MB, with no growth.
void MemoryOverFiftyTrips(benchmark::State& state) {
    const char* store = PlayedStore(state);
    if (store == nullptr) return;
    Gpu::Window window({.visible = false});
    window.SetRasterising(false);
    RunningTown game(store);
    game.StepUntilPlayable();
    for (int trip = 1; auto _ : state) {
        for (const char* place : {"island", "zoo", "town"}) {
            TravelTo(game, place);
            window.SetRasterising(true);
            game.Step();
            window.SetRasterising(false);
        }
        if (trip++ == 5) state.counters["MB after 5"] = ResidentMegabytes();
    }
    state.counters["MB after 50"] = ResidentMegabytes();
}
BENCHMARK(MemoryOverFiftyTrips)->Unit(benchmark::kMillisecond)->Iterations(50);

/// Travels to the island and adds obstacles, all of them shown, until it has 600.
void OvergrowIsland(RunningTown& game) {
    constexpr size_t Obstacles = 600;
    game.StepUntilPlayable();
    TravelTo(game, "island");
    const auto isObstacle = [](const Shared<EntityBase>& entity) {
        return dynamic_cast<EntityDiggerGarbage*>(entity.Get()) != nullptr;
    };
    auto count = static_cast<size_t>(std::ranges::count_if(PlayerEntities::Current()->GetEntities(), isObstacle));
    for (const Node& node : Map::Instance()->GetNodes()) {
        if (count == Obstacles || !node.Walkable() || node.GetObject() != nullptr || node.WorldPosition().z < 0)
            continue;
        EntityBase::Create(EntityDatabase::Instance()->Get("fern"), node.WorldPosition());
        ++count;
    }
    for (int frame = 0; frame < 300; ++frame) game.Step();
}

// The budget is 1 ms.
void FrameOfIslandBeforeDrawing(benchmark::State& state) {
    RunningTown game;
    OvergrowIsland(game);
    for (auto _ : state) game.Step();
}
BENCHMARK(FrameOfIslandBeforeDrawing)->Unit(benchmark::kMillisecond)->Iterations(3000);

// From the landing to the treasure, which is the longest route. The budget is 1 ms.
void FindRouteAcrossIsland(benchmark::State& state) {
    RunningTown game;
    OvergrowIsland(game);
    for (auto _ : state) {
        const PathIndicator::Route route =
            PathIndicator::Instance()->BuildPathAStar({3.5f, 0, -6.2f}, {16.5f, 0, 17.5f});
        if (route.separatorNode == nullptr) state.SkipWithError("No blocked route was found");
    }
}
BENCHMARK(FindRouteAcrossIsland)->Unit(benchmark::kMillisecond)->Iterations(300);

// The trip to the island (0) and back (1). The budget for each is 1.5 s of processor time.
void TravelBetweenTownAndIsland(benchmark::State& state) {
    const char* const places[] = {"island", "town"};
    RunningTown game;
    game.StepUntilPlayable();
    if (state.range(0) == 1) TravelTo(game, "island");
    for (auto _ : state) {
        TravelTo(game, places[state.range(0)]);
        state.PauseTiming();
        TravelTo(game, places[1 - state.range(0)]);
        state.ResumeTiming();
    }
}
BENCHMARK(TravelBetweenTownAndIsland)
    ->Arg(0)
    ->Arg(1)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(3)
    ->MeasureProcessCPUTime();

// The difference between the two arguments is what thirty citizens add to a frame.
void FrameWithCitizens(benchmark::State& state) {
    RunningTown town;
    town.StepUntilPlayable();
    for (int i = 0; i < state.range(0); ++i) {
        EntityBase::Create(EntityDatabase::Instance()->Get("anna"), {static_cast<float>(i) * 0.4f, 0, -0.5f});
    }
    for (int frame = 0; frame < 60; ++frame) town.Step();
    for (auto _ : state) town.Step();
}
BENCHMARK(FrameWithCitizens)->Arg(0)->Arg(30)->Unit(benchmark::kMillisecond)->Iterations(3000);

// The shipped town, without (0) and with (1) forty walking hens and twenty butterflies. The difference is their cost.
void FrameWithAnimalsAndClickers(benchmark::State& state) {
    constexpr int Hens = 40, Butterflies = 20;
    RunningTown town;
    town.StepUntilPlayable();
    if (state.range(0) == 1) {
        const EntityDatabase& kinds = *EntityDatabase::Instance();
        for (int i = 0; i < Hens; ++i) {
            const Vec3 place{static_cast<float>(i / 5) * 3 - 10.5f, 0, 13.5f};
            if (i % 5 == 0) EntityBase::Create(kinds.Get("henhouse"), place);
            auto& hen = dynamic_cast<EntityAnimal&>(*EntityBase::Create(kinds.Get("hen"), place));
            hen.Start();
            hen.Jobs()->AddJob(1'000'000, hen.Jobs()->RecipeList.front()->Item.ID(), 1);
        }
        for (int i = 0; i < Butterflies; ++i) {
            Assets::Get<Template>("views/clickers/butterfly")
                ->Spawn({.position = Vec3{static_cast<float>(i) - 10, 0, 0}});
        }
    }
    for (int frame = 0; frame < 600; ++frame) town.Step();
    for (auto _ : state) town.Step();
    state.counters["animals"] = static_cast<double>(PlayerEntities::Current()->FindAll<EntityAnimal>().size());
    state.counters["clickers"] = static_cast<double>(ClickerObject::Existing().size());
}
BENCHMARK(FrameWithAnimalsAndClickers)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(3000);

// With the argument 0 this is what the frame pays. With 1 it also waits until the save is on the disk.
void SaveLargeTown(benchmark::State& state) {
    RunningTown town;
    town.Grow();
    for (auto _ : state) {
        Player::Current()->Save();
        if (state.range(0) == 0) state.PauseTiming();
        PlayerPrefs::Save();
        if (state.range(0) == 0) state.ResumeTiming();
    }
}
BENCHMARK(SaveLargeTown)->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond)->Iterations(20);

// Reads the stored profile and restores all entities, without their views. The time includes the save that a load makes
// first.
void ReloadLargeTown(benchmark::State& state) {
    RunningTown town;
    town.Grow();
    for (auto _ : state) {
        for (const RoutineRef<> load = Player::Current()->Load(); load.IsRunning();) town.Step();
        state.PauseTiming();
        town.StepUntilPlayable();
        state.ResumeTiming();
    }
    if (PlayerEntities::Current()->GetEntities().size() != Entities) state.SkipWithError("entities were lost");
}
BENCHMARK(ReloadLargeTown)->Unit(benchmark::kMillisecond)->Iterations(5);

// Loads a player of level 12, whose order board has all six slots, and returns the board.
Ref<EntityBase> LoadOrderBoard(RunningTown& town) {
    town.StepUntilPlayable();
    for (const RoutineRef<> load = Player::Current()->LoadProfile({{"lvl", "12"}}); load.IsRunning();) town.Step();
    for (int frame = 0; frame < 600; ++frame) town.Step();
    return PlayerEntities::Current()->GetEntity("order-board");
}

// A frame of the town with its idle order board (1), and with that board removed (0).
void FrameWithIdleOrderBoard(benchmark::State& state) {
    RunningTown town;
    const Ref<EntityBase> board = LoadOrderBoard(town);
    if (state.range(0) == 0) board->Destroy();
    for (auto _ : state) town.Step();
}
BENCHMARK(FrameWithIdleOrderBoard)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond)->Iterations(3000);

// Opens the orders window and runs that frame, without drawing. The counter is the first opening, which creates the
// tiles.
void OpenOrdersWindow(benchmark::State& state) {
    RunningTown town;
    const Ref<EntityBase> board = LoadOrderBoard(town);
    UIOrdersInterface& window = *GUIManager::GetWindow<UIOrdersInterface>();
    for (auto _ : state) {
        const auto start = std::chrono::steady_clock::now();
        if (!window.Open(board)) return state.SkipWithError("the window did not open");
        town.Step();
        const std::chrono::duration<double, std::milli> taken = std::chrono::steady_clock::now() - start;
        state.counters.try_emplace("first, ms", taken.count());
        state.PauseTiming();
        window.CloseNow();
        town.Step();
        state.ResumeTiming();
    }
}
BENCHMARK(OpenOrdersWindow)->Unit(benchmark::kMillisecond)->Iterations(50);

// From the start of the program until the town can be played, with drawing.
void StartNewGame(benchmark::State& state) {
    const Gpu::Window window({.visible = false});
    for (auto _ : state) {
        RunningTown town;
        town.longestFrame = 0;  // The start itself isn't a frame.
        town.StepUntilPlayable();
        state.counters["longest frame, ms"] = town.longestFrame;
    }
}
BENCHMARK(StartNewGame)->Unit(benchmark::kMillisecond)->Iterations(1)->MeasureProcessCPUTime()->UseRealTime();

/// Opens the room window and steps until the room is drawn.
InteriorView& OpenRoom(RunningTown& town, std::string_view name) {
    UIInteriorWindow& window = *GUIManager::GetWindow<UIInteriorWindow>();
    town.Time([&] { window.Open(RoomDatabase::Instance()->GetByName(name)); });
    while (!window.RoomView()->CurrentLoadRoom()) town.Step();
    return *window.RoomView();
}

// The rooms alternate, so every opening loads its atlases. It includes drawing.
void OpeningARoom(benchmark::State& state) {
    const Gpu::Window window({.visible = false});
    RunningTown town;
    town.StepUntilPlayable();
    town.longestFrame = 0;
    for (int turn = 0; auto _ : state) OpenRoom(town, turn++ % 2 == 0 ? "kitchen" : "living-room");
    state.counters["longest frame, ms"] = town.longestFrame;
}
BENCHMARK(OpeningARoom)->Unit(benchmark::kMillisecond)->Iterations(10)->UseRealTime();

void PlacingAllPartsOfARoom(benchmark::State& state) {
    RunningTown town;
    town.StepUntilPlayable();
    InteriorView& view = OpenRoom(town, "kitchen");
    for (auto _ : state) view.DrawRoomProgress(*view.CurrentLoadRoom());
}
BENCHMARK(PlacingAllPartsOfARoom)->Unit(benchmark::kMicrosecond)->Iterations(2000);

}  // namespace

}  // namespace Tolvar::SDK
