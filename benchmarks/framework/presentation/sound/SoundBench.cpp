#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>

#include "Allocations.h"
#include "engine/assets/Assets.h"
#include "engine/files/Files.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/SoundClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundListener.h"
#include "presentation/sound/AudioObject.h"
#include "presentation/Types.h"

namespace Tolvar::SDK {
namespace {

/// A game with sound, on an audio device without output.
class Concert {
public:
    explicit Concert(bool reusesObjects = true) {
        RegisterPresentationTypes();
        Files::MakeFolder(folder);
        Files::Write(folder / "DataManager.json", R"({"type": "Tolvar.SDK.DataManager", "allAssets": ["sounds"]})");
        Files::Write(folder / "voice.json", R"({"object": {"components": [{"type": "Tolvar.SDK.AudioObject"}]}})");
        Files::Write(folder / "sounds.json", R"({"type": "Tolvar.SDK.SoundDatabase", "records": {
            "settings": {"AudioObjectPrefab": "voice", "UsePooledSoundObjects": )" +
                                                 std::string(reusesObjects ? "true" : "false") + R"(},
            "hum": {"id": 0, "MinTimeBetweenPlayCalls": 0, "Loop": "LoopSubitem", "SpatialBlend": 1,
                    "SubItems": [{"Clip": "hum", "FadeIn": 1000}]}}})");
        Assets::SetFolders(folder.string());
        Assets::Add("hum", MakeOwned<SoundClip>(std::vector<int16_t>(SoundClip::UsualRate), 1));
        SceneObject::Create("ear").Add<SoundListener>();
    }
    ~Concert() {
        FrameLoop::Stop();
        std::filesystem::remove_all(folder);
    }

private:
    std::filesystem::path folder = std::filesystem::temp_directory_path() / "town-sound-bench";
    int quiet = setenv("ALSOFT_DRIVERS", "null", 1);
    SoundDevice device{SoundDevice::Kind::Card};
};

// The given duration is close to the real one. With a longer one, the device's clock would seem to stand still, and the
// device would be opened again.
void RunFrame() { FrameLoop::Step(1e-5); }

// All sounds fade, which is the most expensive case.
void PlayingSounds(benchmark::State& state) {
    const Concert concert;
    for (int i = 0; i < state.range(0); ++i) Sound::Play("hum", {.position = Vec3{static_cast<float>(i), 0, 0}});
    for (int i = 0; i < 100; ++i) RunFrame();
    const size_t before = CountAllocations();
    for (auto _ : state) RunFrame();
    const size_t allocations = CountAllocations() - before;
    state.counters["allocations"] = static_cast<double>(allocations);
}
BENCHMARK(PlayingSounds)->Arg(0)->Arg(30)->Unit(benchmark::kMicrosecond);

// Plays sounds of one frame's length, with and without reusing their objects.
void PlaySound(benchmark::State& state) {
    const Concert concert(state.range(0) != 0);
    for (auto _ : state) {
        for (int i = 0; i < 20; ++i) Sound::Play("hum")->Stop(0);
        RunFrame();
    }
}
BENCHMARK(PlaySound)->ArgName("reused")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace Tolvar::SDK
