/*
 * Starts the desktop game and turns its outcome into an exit code. After the command line is
 * checked, Play builds the device, window, input, sound and game in that order and runs the frame
 * loop until quitting is requested. Errors thrown anywhere in Play end up in main, which reports
 * them.
 */
#include <SDL_messagebox.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <random>
#include <thread>

#include "engine/assets/ContentFolders.h"
#include "engine/device/DesktopDevice.h"
#include "engine/files/Files.h"
#include "engine/frame/Application.h"
#include "engine/gpu/Pixels.h"
#include "engine/gpu/Window.h"
#include "engine/input/WindowInput.h"
#include "engine/sound/SoundDevice.h"
#include "engine/time/Time.h"
#include "game/Run.h"
#include "services/sdk/DesktopNotifications.h"
#include "services/statistics/RemoteLog.h"

using namespace Engine;

namespace {

constexpr const char* Name = "town";
constexpr int MinimisedFrameRate = 4;
constexpr const char* Usage =
    "Usage: town [--help | --version]\n"
    "Starts the game. These environment variables are read:\n"
    "  TOWN_SERVER       the address of the game server\n"
    "  TOWN_CERTIFICATE  the file with the server's certificate\n";

// An unset variable and an empty one give the same result.
std::string EnvironmentVariable(const char* name) {
    const char* const value = std::getenv(name);
    return value != nullptr ? value : "";
}

void Play() {
    const std::string content = ContentFolders::Shipped();
    const DesktopDevice device({.packageId = "com.tolvar.town",
                                .name = "Town",
                                .version = Game::Version,
                                .dataFolder = Files::DataFolder(Name),
                                .cacheFolder = Files::CacheFolder(Name)});
    Gpu::Window window({.title = device.application.name});
    window.SetIcon(Gpu::Pixels::Decode(Files::ReadBytes(ContentFolders::Generated() + "/atlas/window-icon.pixels")));
    WindowInput input;
    SoundDevice sound(SoundDevice::Kind::Card);
    Tolvar::SDK::RemoteLog::controlsLogFilter = true;
    Game::Run run({.contentFolders = content,
                   .storeFolder = device.application.dataFolder + "/store",
                   .seed = std::random_device()(),
                   .serverAddress = EnvironmentVariable("TOWN_SERVER"),
                   .serverCertificate = EnvironmentVariable("TOWN_CERTIFICATE")});
    window.Show();  // only now, because the game may refuse to start, or wait for the one that was just closed
    Tolvar::SDK::NotificationsSdk::Install<Tolvar::SDK::DesktopNotifications>();

    using Clock = std::chrono::steady_clock;
    auto last = Clock::now();
    while (!Application::IsQuitRequested()) {
        const auto now = Clock::now();
        // The exchange stores the new time and returns the previous one, so each step gets the
        // time since the last pass began. The first step is close to zero.
        const double seconds = std::chrono::duration<double>(now - std::exchange(last, now)).count();
        const bool isVisible = !window.IsMinimised();
        window.SetRasterising(isVisible);
        // The game keeps running while minimised; only drawing and presenting stop.
        run.Step(seconds);
        if (isVisible) window.Present();
        // Presenting usually waits for the display. Where it doesn't, this limits the frame rate.
        const int frameRate = isVisible ? std::max(Time::TargetFrameRate(), 1) : MinimisedFrameRate;
        // Measured from the start of the pass, so the work already done counts: 60 frames per
        // second allow 1000 / 60 = 16 ms per pass, and a minimised window 250 ms. A pass that took
        // longer doesn't sleep. The lower bound of 1 on the rate prevents a division by zero.
        std::this_thread::sleep_until(now + std::chrono::milliseconds(1000 / frameRate));
    }
    // The last save may take some seconds to reach a slow server.
    window.Hide();
    // The run object is still alive here. Locals are destroyed in reverse order on return, so it
    // goes before the sound, input, window and device.
    sound.Pause();
}

}  // namespace

int main(int argumentCount, char** arguments) {
    if (argumentCount > 1) {
        const std::string_view option = arguments[1];
        // A negative result from printf means that the output failed, which gives exit code 1.
        if (option == "--version") return std::printf("town %s\n", Game::Version) > 0 ? 0 : 1;
        const bool isHelp = option == "--help" || option == "-h";
        std::fputs(Usage, isHelp ? stdout : stderr);
        // Any other option counts as wrong usage: the text goes to stderr and the exit code is 2.
        return isHelp ? 0 : 2;
    }
    try {
        Play();
        return 0;
    } catch (const std::exception& error) {
        // By now Play's locals have been destroyed, so the game's window is gone before the
        // message box opens.
        std::fprintf(stderr, "%s\n", error.what());
        // A game that was started from a menu has no terminal. The box is skipped where there is no display.
        if (!isatty(STDERR_FILENO)) SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, "Town", error.what(), nullptr);
        return 1;
    }
}
