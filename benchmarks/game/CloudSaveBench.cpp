#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <random>
#include <thread>

#include "core/runtime/Delay.h"
#include "engine/assets/ContentFolders.h"
#include "engine/device/DeviceStandIn.h"
#include "game/Run.h"
#include "network/profiles/ProfileController.h"
#include "network/profiles/ProfileDispatcher.h"
#include "network/server/LocalServer.h"

namespace Tolvar::SDK::Network {

namespace {

/// Returns a section of 2 MB that compresses about as well as saved entities do.
std::string LargeSection() {
    std::mt19937 random;
    std::string text = R"({"entities":[)";
    while (text.size() < 2'000'000) {
        text += fmt::format(R"({{"id":{},"x":{},"y":{},"end":{}}},)", random() % 60'000, random() % 64, random() % 64,
                            random());
    }
    return text + "{}]}";
}

/// Saves a profile of 2 MB in the running game and uploads it to a real server. The time shown is that of the longest
/// frame, from the one with the save to the one with the answer, without drawing. The budget is 16 ms.
void LongestFrameOfAnUpload(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    std::string folder = std::filesystem::temp_directory_path() / "town-bench-XXXXXX";
    if (mkdtemp(folder.data()) == nullptr) return state.SkipWithError("There is no temporary folder");
    {
        const DeviceStandIn device({.packageId = "com.tolvar.town", .version = "1.0", .dataFolder = folder});
        const LocalServer server(folder + "/server");
        Game::Run run({.contentFolders = ContentFolders::Shipped(),
                       .storeFolder = folder + "/store",
                       .serverAddress = server.Address()});
        const auto step = [&] {
            const Clock::time_point start = Clock::now();
            run.Step(1.0 / 60);
            const Clock::duration length = Clock::now() - start;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            return length;
        };
        for (int frame = 0; frame < 600; ++frame) step();  // the game loads, registers and fetches the avatars
        Player::Current()->SetLevel(5);
        Player::SetParam("ballast", LargeSection());

        std::optional<bool> isStored;
        const Object listener;
        ProfileDispatcher::OnSave.Add(
            &listener, [&](const std::optional<GameProfiles>& list) { isStored = list && !list->empty(); });
        for (auto _ : state) {
            isStored.reset();
            Delay::Call(Action<>([] { Player::Current()->Save(true); }));
            Clock::duration longest{};
            for (int frame = 0; frame < 2000 && !isStored; ++frame) longest = std::max(longest, step());
            if (isStored != true) {
                state.SkipWithError("The upload failed");
                break;
            }
            state.SetIterationTime(std::chrono::duration<double>(longest).count());
        }
    }
    std::filesystem::remove_all(folder);
}
BENCHMARK(LongestFrameOfAnUpload)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);

}  // namespace

}  // namespace Tolvar::SDK::Network
