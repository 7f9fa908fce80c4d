/*
 * Times item changes and plain frames for a player whose quests and achievements wait for items.
 * BusyPlayer generates all the content as JSON in a temporary folder, spawns the player from it
 * and steps frames until the profile has loaded, so the benchmarks begin with a complete player.
 * The burst then adds items through PlayerItems and checks afterwards that quests and achievements
 * were really listening; the other benchmark only steps frames.
 */
#include <benchmark/benchmark.h>
#include <fmt/ranges.h>

#include <filesystem>

#include "core/runtime/Clocks.h"
#include "core/runtime/Delay.h"
#include "engine/assets/Assets.h"
#include "engine/device/DeviceStandIn.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "engine/frame/Hooks.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"
#include "progression/achievements/AchievementManager.h"
#include "progression/quests/QuestData.h"
#include "progression/quests/QuestManager.h"
#include "progression/Types.h"

namespace Tolvar::SDK {
namespace {

// Quest n and achievement n both collect item n, so neither number may exceed ItemKinds. A burst
// of 60 adds each of the 30 kinds twice.
constexpr int ItemKinds = 30, BurstLength = 60;

/// A player with running quests and achievements. Each of them counts one kind of item towards a distant goal.
class BusyPlayer {
public:
    // The order matters: the content is on disk before the folders are set, and Delay and Clocks
    // exist before the player is spawned.
    BusyPlayer(int questCount, int achievementCount) {
        RegisterProgressionTypes();
        Files::MakeFolder(folder);
        WriteContent(questCount, achievementCount);
        Assets::SetFolders(folder.string());
        Hooks::RunBeforeFirstScene();
        Hooks::RunAfterFirstScene();
        SceneObject::Create("core").Add<Delay>();
        SceneObject::Create("clocks").Add<Clocks>();
        Player::OutLockOnStartLoading.Add([] { return true; });
        // Forbids saving, so that no save gets into the measured time.
        Player::CanSave.Add([](bool& canSave) {
            canSave = false;
            return std::string();
        });
        Assets::Get<Template>("player")->Spawn();
        // The load is a routine that goes on from frame to frame, so frames have to be stepped
        // here until it ends.
        const RoutineRef<> load = Player::Current()->LoadProfile({});
        while (load.IsRunning()) FrameLoop::Step(1.0 / 60);
    }
    ~BusyPlayer() {
        FrameLoop::Stop();
        std::filesystem::remove_all(folder);
    }

    // Also true when there are no quests at all, as all_of is for an empty range.
    static bool AreAllQuestsRunning() {
        const auto isPlaying = [](const Ref<QuestData>& quest) { return QuestManager::Current()->IsPlaying(quest); };
        return std::ranges::all_of(QuestDatabase::Instance()->Entries(), isPlaying);
    }
    static auto CountAchievementsWithSteps() {
        const auto hasSteps = [](const Shared<Achievement>& achievement) { return achievement->Steps() > 0; };
        return std::ranges::count_if(AchievementManager::Current()->Achievements(), hasSteps);
    }

private:
    /// Returns `count` copies of `pattern`, separated by commas, in which {0} is the index.
    static std::string Repeated(int count, std::string_view pattern) {
        // The pattern goes through fmt, so its literal braces are doubled. Two copies of "i{0}":
        // {{"id": {0}}} become "i0": {"id": 0}, "i1": {"id": 1}. A count of 0 gives an empty
        // string, which leaves a valid empty list or object around it.
        std::vector<std::string> copies;
        for (int i = 0; i < count; ++i) copies.push_back(fmt::format(fmt::runtime(pattern), i));
        return fmt::to_string(fmt::join(copies, ", "));
    }
    void WriteDatabase(const std::string& name, const std::string& type, const std::string& records) const {
        // Of the three braces on each side, two make one literal brace and the inner pair is the
        // place of the records. The records are an argument, so their own braces aren't formatted
        // again.
        Files::Write(folder / (name + ".json"), fmt::format(R"({{"type": "{}", "records": {{{}}}}})", type, records));
    }
    void WriteContent(int questCount, int achievementCount) const {
        Files::Write(folder / "DataManager.json",
                     R"({"type": "DataManager", "allAssets": ["items", "entities", "quests", "achievements"]})");
        WriteDatabase("items", "ItemDatabase", Repeated(ItemKinds, R"("i{0}": {{"id": {0}}})"));
        WriteDatabase("entities", "EntityDatabase", "");
        // The goal of 1,000,000,000 is out of reach: a burst brings each quest only 2 items
        // nearer. No quest ends and changes the load during the measurement.
        WriteDatabase("quests", "QuestDatabase", Repeated(questCount, R"("q{0}": {{"id": {0}, "objectives": [
            {{"type": "QuestLogicCollect", "QuestKind": "Collect", "Item": "items#i{0} 1000000000"}}]}})"));
        WriteDatabase("achievements", "AchievementDatabase", Repeated(achievementCount, R"(
            "a{0}": {{"id": {0}, "holder": "holder{0}", "levels": [{{"goal": 1000000000}}]}})"));
        for (int i = 0; i < achievementCount; ++i) {
            Files::Write(folder / fmt::format("holder{}.json", i), fmt::format(Holder, i));
        }
        // Both limits of 100 lie above the 10 quests in use, so they don't keep any quest from
        // running.
        Files::Write(folder / "player.json",
                     fmt::format(R"({{"object": {{"components": [{{"type": "Player"}}], "children": [
            {{"name": "Achievements", "components": [{{"type": "AchievementManager", "achievementIds": [{}]}}]}},
            {{"name": "Quests", "components": [{{"type": "QuestManager", "isEnabled": true, "MaxQuestsActive": 100,
                "QuestGroups": [{{"Key": "all", "MaxActive": 100, "Timeout": 0, "quests": [{}]}}]}}]}}]}}}})",
                                 Repeated(achievementCount, "{0}"), Repeated(questCount, R"("quests#q{0}")")));
    }

    // Formatted once for each achievement, with its index as the item to collect. Names with #
    // refer to the keys of components in the same object, except for items#i, which leads to the
    // item database.
    static constexpr const char* Holder = R"({{"object": {{"components": [
        {{"type": "AchievementLinear", "key": "yes", "Stages": ["#collect"]}},
        {{"type": "AchievementLinear", "key": "no"}}, {{"type": "AchievementLinear", "key": "first"}},
        {{"type": "AchievementConditionCollect", "key": "collect", "items": ["items#i{}"]}},
        {{"type": "TutorialParallel", "key": "cycle", "Stages": ["#yes", "#no"], "AnyIsFine": true}},
        {{"type": "AchievementObserver", "preparatoryActions": "#first", "successConditions": "#yes",
          "failureConditions": "#no", "conditionsParallel": "#cycle", "stages": ["#first", "#cycle"]}}]}}}})";

    // Initialized before the constructor's body runs, so the device is in place when types are
    // registered and content is loaded.
    DeviceStandIn device{{.version = "1.5"}};
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "progression-bench";
};

/// Every change completes the cycle of one achievement, and every third one also advances a quest.
void BurstOfItemChanges(benchmark::State& state) {
    BusyPlayer player(10, 30);
    for (auto _ : state) {
        for (int i = 0; i < BurstLength; ++i) {
            PlayerItems::Current()->AddItem(i % ItemKinds, 1, nullptr, ProcessMethod::NoCheck);
        }
    }
    // Without these checks, content that failed to start would show up as a very fast result.
    if (!BusyPlayer::AreAllQuestsRunning()) state.SkipWithError("some quests aren't running");
    if (BusyPlayer::CountAchievementsWithSteps() != 30) state.SkipWithError("some achievements don't count");
}
BENCHMARK(BurstOfItemChanges)->Unit(benchmark::kMillisecond);

/// The arguments are the numbers of quests and achievements. They should make no difference.
void FrameWithWaitingStages(benchmark::State& state) {
    BusyPlayer player(static_cast<int>(state.range(0)), static_cast<int>(state.range(1)));
    for (auto _ : state) FrameLoop::Step(1.0 / 60);
}
// The first pair of arguments is the baseline without quests and achievements.
BENCHMARK(FrameWithWaitingStages)->Args({0, 0})->Args({10, 30})->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
