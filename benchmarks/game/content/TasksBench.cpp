#include <benchmark/benchmark.h>

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/assets/ContentFolders.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/frame/FrameLoop.h"
#include "engine/time/WallClock.h"
#include "game/Types.h"
#include "items/tasks/TaskDatabase.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {
namespace {

// Generates the game's orders for a player of level 20. With the argument 1, the item lists are parsed for every task;
// with 0, the cached parse is reused, as when a board fills its slots.
void GenerateTask(benchmark::State& state) {
    const DeviceStandIn device{{.version = "1.0"}};
    Game::RegisterGameTypes();
    Assets::SetFolders(ContentFolders::Shipped());
    SceneObject::Create("core").Add<Delay>();
    Clocks& clocks = SceneObject::Create("clocks").Add<Clocks>();
    Player::OutLockOnStartLoading.Add([] { return true; });
    Player::CanSave.Add([](bool& canSave) {
        canSave = false;
        return std::string();
    });
    SceneObject::Create("player").Add<Player>();
    const RoutineRef<> load = Player::Current()->LoadProfile({{"lvl", "20"}});
    while (load.IsRunning()) FrameLoop::Step(1.0 / 60);

    TaskData& orders = *TaskDatabase::Instance()->Get("orders");
    for (auto _ : state) {
        if (state.range(0) != 0) {
            WallClock::Set({DateTime::FromSeconds(Clocks::time + 4), 0, false});
            clocks.OnUpdate();
        }
        benchmark::DoNotOptimize(orders.Generate());
    }
    WallClock::Reset();
    FrameLoop::Stop();
}
BENCHMARK(GenerateTask)->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
