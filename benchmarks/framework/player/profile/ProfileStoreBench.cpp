/*
 * Times saving and loading a profile of five large sections through the local profile store. A
 * Machine sets up the folders, the preferences and the Delay object that the store works with, and
 * takes them down again. One benchmark times the call to Save alone, the second adds the wait for
 * its end, and the third loads what was saved once before the loop.
 */
#include <benchmark/benchmark.h>
#include <fmt/format.h>

#include <filesystem>
#include <random>

#include "core/data/General.h"
#include "core/data/PlayerPrefs.h"
#include "core/runtime/Delay.h"
#include "core/Types.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/store/PreferenceStore.h"
#include "player/profile/PlayerProfileLocal.h"

namespace Tolvar::SDK {
namespace {

/// A large town: 2 MB of JSON.
ProfileDictionary LargeProfile() {
    // The default seed gives the same numbers in each run, so results can be compared.
    std::mt19937 random;
    ProfileDictionary profile;
    for (const char* section : {"en_town", "en_island", "it", "qm", "cdt"}) {
        std::string& text = profile[section] = R"({"l":[)";
        while (text.size() < 400'000) {
            text += fmt::format(R"({{"id":{},"x":{},"y":{},"t":{},"done":false}},)", random() % 500, random() % 64,
                                random() % 64, 63'900'000'000 + random() % 1'000'000);
        }
        // Turns the comma after the last entry into the end of the list, as JSON allows no
        // trailing comma.
        text.back() = ']';
        text += '}';
    }
    return profile;
}

class Machine {
public:
    Machine() {
        RegisterCoreTypes();
        Files::MakeFolder(folder);
        Files::Write(folder + "/DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["General"]})");
        Files::Write(folder + "/General.json", R"({"type": "Tolvar.SDK.General", "zipPassword": "secret"})");
        Assets::SetFolders(folder);
        PlayerPrefs::Use(&files);
        SceneObject::Create("core").Add<Delay>();
    }
    ~Machine() {
        FrameLoop::Stop();
        // The preferences hold a pointer to the member `files`, so they must let go of it before
        // the members are destroyed.
        PlayerPrefs::Use(nullptr);
        std::filesystem::remove_all(folder);
    }

    PlayerProfileLocal store;

private:
    std::string folder = std::filesystem::temp_directory_path() / "profile-bench";
    // Must stay below `folder`: members are initialized in the order of declaration, and this one
    // reads the path.
    PreferenceStore files{folder + "/store"};
};

// The CPU column is what the frame pays.
void StoreSavesArchive(benchmark::State& state) {
    Machine machine;
    const ProfileDictionary profile = LargeProfile();
    for (auto _ : state) {
        machine.store.Save(profile);
        // The wait is left out of the time, but still has to happen, so that no save starts while
        // the previous one is running.
        state.PauseTiming();
        machine.store.FinishSaving();
        state.ResumeTiming();
    }
}
BENCHMARK(StoreSavesArchive)->Unit(benchmark::kMillisecond);

void StoreSavesArchiveAndWaits(benchmark::State& state) {
    Machine machine;
    const ProfileDictionary profile = LargeProfile();
    for (auto _ : state) {
        machine.store.Save(profile);
        machine.store.FinishSaving();
    }
}
BENCHMARK(StoreSavesArchiveAndWaits)->Unit(benchmark::kMillisecond);

void StoreLoadsArchive(benchmark::State& state) {
    Machine machine;
    machine.store.Save(LargeProfile());
    for (auto _ : state) {
        // LargeProfile writes five sections, so a smaller result means that the load was
        // incomplete and its time is worthless.
        if (Delay::Coroutine(machine.store.Load()).Result()->size() < 5) state.SkipWithError("not all was there");
    }
}
BENCHMARK(StoreLoadsArchive)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Tolvar::SDK
