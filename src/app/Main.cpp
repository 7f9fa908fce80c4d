#include <algorithm>
#include <chrono>
#include <cstdio>
#include <random>
#include <thread>

#include "engine/assets/ContentFolders.h"
#include "engine/device/DesktopDevice.h"
#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Window.h"
#include "engine/input/WindowInput.h"
#include "engine/sound/SoundDevice.h"
#include "engine/time/Time.h"
#include "game/Run.h"

using namespace Engine;

namespace {

constexpr const char* Name = "town";

void Play() {
    const std::string content = ContentFolders::Shipped();
    const DesktopDevice device({.packageId = "com.tolvar.town",
                                .name = "Town",
                                .version = "1.0",
                                .dataFolder = Files::DataFolder(Name),
                                .cacheFolder = Files::CacheFolder(Name)});
    Gpu::Window window({.title = device.application.name});
    WindowInput input;
    SoundDevice sound(SoundDevice::Kind::Card);
    Game::Run run({.contentFolders = content,
                   .storeFolder = device.application.dataFolder + "/store",
                   .seed = std::random_device()()});

    using Clock = std::chrono::steady_clock;
    auto last = Clock::now();
    while (!Application::IsQuitRequested()) {
        const auto now = Clock::now();
        const double seconds = std::chrono::duration<double>(now - std::exchange(last, now)).count();
        run.Step(seconds);
        window.Present();
        // The driver holds the picture back for the screen; where it doesn't, this keeps the machine cool.
        std::this_thread::sleep_until(now + std::chrono::milliseconds(1000 / std::max(Time::TargetFrameRate(), 1)));
    }
}

}  // namespace

int main() {
    try {
        Play();
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
