/*
 * Renders all sounds and writes them into the folder named by the first argument, or the current
 * one. Each table row is turned into a file the same way: make the track, set its peak, write it.
 * The loops run on threads of their own and become Ogg files, while the main thread works through
 * the effects and writes WAV files. An exception from either side ends in one message and exit
 * code 1.
 */
#include <cstdio>
#include <exception>
#include <filesystem>
#include <future>

#include "Sounds.h"

namespace {

// `name` becomes the file name without its extension, so it must be unique among the rows that
// share a format.
struct Piece {
    const char* name;
    Sounds::Track (*make)();
    float peak;  // chosen so that all sounds seem about equally loud
};

constexpr Piece Effects[] = {
    {"tap", Sounds::Tap, 0.58f},
    {"pop", Sounds::Pop, 0.42f},
    {"coins", Sounds::Coins, 0.36f},
    {"building", Sounds::Building, 0.8f},
    {"ready", Sounds::Ready, 0.34f},
    {"unveil", Sounds::Unveil, 0.45f},
    {"lift", Sounds::Lift, 0.4f},
    {"put-down", Sounds::PutDown, 0.6f},
    {"level-up", Sounds::LevelUp, 0.6f},
    {"window-opens", Sounds::WindowOpens, 0.34f},
    {"window-closes", Sounds::WindowCloses, 0.34f},
    {"error", Sounds::Error, 0.5f},
    {"harvest", Sounds::Harvest, 0.5f},
    {"sow", Sounds::Sow, 0.45f},
    {"splash", Sounds::Splash, 0.5f},
    {"cow", Sounds::Cow, 0.32f},
    {"hen", Sounds::Hen, 0.33f},
    {"puppy", Sounds::Puppy, 0.35f},
    {"oven", Sounds::Oven, 0.5f},
    {"pan", Sounds::Pan, 0.28f},
    {"loom", Sounds::Loom, 0.75f},
    {"saucer", Sounds::Saucer, 0.22f},
    {"chop", Sounds::Chop, 0.7f},
    {"strike", Sounds::Strike, 0.5f},
    {"sawing", Sounds::Sawing, 0.35f},
    {"land-opens", Sounds::LandOpens, 0.5f},
    {"ship-horn", Sounds::ShipHorn, 0.35f},
    {"train-whistle", Sounds::TrainWhistle, 0.3f},
    {"plane-engine", Sounds::PlaneEngine, 0.3f},
    {"bell", Sounds::ShopBell, 0.3f},
    {"van-starts", Sounds::VanStarts, 0.45f},
    {"van-horn", Sounds::VanHorn, 0.3f},
    {"rocket", Sounds::Rocket, 0.16f},
    {"bang", Sounds::Bang, 0.75f},
    {"crackle", Sounds::Crackle, 0.3f},
};

constexpr Piece Loops[] = {
    {"morning", Sounds::Morning, 0.27f}, {"evening", Sounds::Evening, 0.24f}, {"meadow", Sounds::Meadow, 0.155f},
    {"mower", Sounds::Mower, 0.16f},     {"water", Sounds::Water, 0.19f},     {"festival", Sounds::Festival, 0.27f},
};

}  // namespace

// make-sounds FOLDER
int main(int count, char** arguments) try {
    const std::string folder = std::string(count > 1 ? arguments[1] : ".") + "/";
    std::filesystem::create_directories(folder);
    std::vector<std::future<void>> tasks;
    for (const Piece& piece : Loops)
        tasks.push_back(std::async(std::launch::async, [&] {
            Sounds::Track track = piece.make();
            track.SetPeak(piece.peak);
            track.WriteOgg(folder + piece.name + ".ogg");
        }));
    for (const Piece& piece : Effects) {
        Sounds::Track track = piece.make();
        track.SetPeak(piece.peak);
        track.WriteWav(folder + piece.name + ".wav");
    }
    // get waits for each loop and throws again, on this thread, whatever its task threw.
    for (std::future<void>& task : tasks) task.get();
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "make-sounds: %s\n", error.what());
    return 1;
}
