/*
 * Measures one update of the job queues of 300 producers, first while their jobs are still going
 * on and then after a week's absence in which all of them have ended. Bakeries writes a small
 * database, loads an empty profile and creates the entities. Fill gives them work, PassTime moves
 * the wall clock, and Tick runs the update that is timed. Fill must come before PassTime, or the
 * new jobs would start after the week.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <filesystem>

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/assets/Assets.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "engine/time/WallClock.h"
#include "entities/components/ComponentsManager.h"
#include "entities/production/ComponentJobQueue.h"
#include "entities/production/EntityProducer.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/Types.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {
namespace {

constexpr int64_t Week = 7 * 24 * 3600;

/// A town with 300 bakeries that have a day's work each.
class Bakeries {
public:
    Bakeries() {
        RegisterEntityTypes();
        Files::MakeFolder(folder);
        Files::Write(folder + "/DataManager.json",
                     R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["items", "entities"]})");
        Files::Write(folder + "/items.json", R"({"type": "ItemDatabase", "records": {"bread": {"id": 1}}})");
        Files::Write(folder + "/entities.json", R"({"type": "Tolvar.SDK.EntityDatabase", "records": {"bakery": {
            "id": 1, "behaviour": {"type": "EntityProducer"}, "components": {"JOB": {
                "recipeList": [{"item": "items#bread", "time": 20000}],
                "queueSlotsBasic": 4, "queueSlotsMax": 4}}}}})");
        Assets::SetFolders(folder);
        SceneObject::Create("core").Add<Delay>();
        SceneObject::Create("clocks").Add<Clocks>();
        // Added before the Player exists, so these handlers are in place for the whole load.
        Player::OutLockOnStartLoading.Add([] { return true; });
        Player::CanSave.Add([](bool& canSave) {
            canSave = false;
            return std::string();
        });
        SceneObject::Create("player").Add<Player>();
        // Loading is a routine that goes on over several frames, so frames are run until it ends.
        // The entities are created only after that.
        const RoutineRef<> load = Player::Current()->LoadProfile({});
        while (load.IsRunning()) FrameLoop::Step(1.0 / 60);
        for (int i = 0; i < 300; ++i) {
            const Ref<EntityBase> bakery = EntityBase::Create(EntityDatabase::Instance()->Get(1), {});
            all.push_back(bakery->GetData<ComponentJobQueueData>());
        }
    }
    ~Bakeries() {
        // PassTime changes the clock for the whole process, so it is put back for the benchmarks
        // that follow.
        WallClock::Reset();
        FrameLoop::Stop();
        std::filesystem::remove_all(folder);
    }

    void Fill() {
        for (const Ref<ComponentJobQueueData>& jobs : all) {
            // Clears what the last round produced, so that AllIsDone sees the results of one round
            // only.
            jobs->ClearDrop();
            while (!jobs->IsFull()) jobs->AddJob(*jobs->RecipeList.front());
        }
    }
    void PassTime(int64_t seconds) {
        // Counts from the current game time, so each round's week begins when its jobs were added.
        // The step of zero seconds runs a frame with the new clock without adding time.
        WallClock::Set({DateTime::FromSeconds(Clocks::time + seconds), 0, false});
        FrameLoop::Step(0);
    }
    // Five jobs of 20,000 seconds take 100,000 seconds even one after another, well within the
    // 604,800 of a week.
    bool AllIsDone() const {
        return std::ranges::all_of(all,
                                   [](const auto& jobs) { return !jobs->GotJob() && jobs->GetDrop().size() == 5; });
    }
    /// What each second brings.
    static void Tick() { ComponentsManager::GetComponent<ComponentJobQueue>().ForceUpdate(0); }

private:
    // Declared first, so the device is there before the constructor's body runs and goes after the
    // destructor's body.
    DeviceStandIn device{{.version = "1.5"}};
    std::string folder = std::filesystem::temp_directory_path() / "job-bench";
    std::vector<Ref<ComponentJobQueueData>> all;
};

void TickJobQueues(benchmark::State& state) {
    Bakeries town;
    town.Fill();
    for (auto _ : state) town.Tick();
}
BENCHMARK(TickJobQueues)->Unit(benchmark::kMillisecond);

void ComeBackAfterAWeek(benchmark::State& state) {
    Bakeries town;
    for (auto _ : state) {
        state.PauseTiming();
        town.Fill();
        town.PassTime(Week);
        state.ResumeTiming();
        town.Tick();
    }
    // Looks at the last round only, since each Fill clears the results before it.
    if (!town.AllIsDone()) state.SkipWithError("some jobs go on");
}
BENCHMARK(ComeBackAfterAWeek)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Tolvar::SDK
