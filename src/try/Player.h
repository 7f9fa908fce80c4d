#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/device/DeviceStandIn.h"
#include "engine/gpu/Window.h"
#include "engine/input/InputSource.h"
#include "engine/log/Log.h"
#include "engine/sound/SoundDevice.h"
#include "engine/time/DateTime.h"
#include "game/Run.h"
#include "network/server/LocalServer.h"
#include "try/Screenplay.h"

namespace Try {

using namespace Engine;

struct Options {
    std::string script;
    std::string storeFolder;
    std::string singleScene;  // empty: the whole game
    int width = 1280, height = 720;
    uint64_t seed = 1;
    bool drawsAll = false;  // rasterise every frame, not only those that are saved
    int zone = 0;           // hours by which the player's local time is ahead of UTC
    // These carry the script's state into the new process after a restart.
    size_t nextLine = 0;
    int64_t clock = 0;  // ticks of the wall clock
    std::string version = Game::Version;
    std::string serverAddress;
    std::string user;  // the name given to `store`

    /// Returns the data folder of the player whose turn it is.
    std::string DataFolder() const { return user.empty() ? storeFolder : storeFolder + "/players/" + user; }
    std::string ServerFolder() const { return storeFolder + "/script-server"; }
};

/// Plays a script through the game's own input system, in an off-screen window.
class Player {
public:
    explicit Player(Options givenOptions);
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;
    ~Player();

    /// Returns false if a line failed, after printing the reason and saving a screenshot in the store folder.
    bool Play();

private:
    static constexpr double FrameTime = 1.0 / 60;
    static constexpr DateTime Start = DateTime::FromUnix(1'780'308'000);  // a Monday morning in June

    void Run(const Line& line);
    /// Returns the function with which the autoplayer runs lines of its own.
    std::function<void(const std::string&)> LineRunner();
    void Step(double seconds);
    void Wait(double seconds);
    /// Waits, and logs an error for each text that then stands still where the edge of the screen cuts it.
    void WaitAndLook(double seconds);
    /// Finds a target, and gives the player time to see it if something else has just been there.
    Vec2 FindWhenReady(const Line& line, size_t& next);
    void MoveFinger(int finger, Vec2 from, Vec2 to, double seconds);
    void Pinch(float factor, Vec2 middle);
    /// Returns the minutes by which the wall clock has advanced since the start.
    int Minute() const { return static_cast<int>((clock.Seconds() - Start.Seconds()) / 60); }
    void MoveClock(double seconds);
    void WaitUntil(const std::string& text, double seconds);
    /// Replaces this process with a new one that continues at `nextLine`, so that no static state survives.
    [[noreturn]] void GoOnInNewProcess(size_t nextLine);
    static std::string Get(const std::string& path);
    static void Call(const Line& line);
    void NoteLog(const LogMessage& message);
    void SavePicture(const std::string& path);
    /// Steps frames while `isBusy` returns true. Throws a Failure with the reason if that takes too long.
    void WaitWhile(const std::function<bool()>& isBusy, const char* reason);
    /// Steps frames until the profile has loaded and the boot screen is gone.
    void WaitForGame();
    /// Raises the level and restarts the game, so that no level-up windows are left waiting.
    void SkipToLevel(int level);
    void Travel(const std::string& scene);
    /// Quits properly and continues at `nextLine` in a new process, unless an error was logged.
    void Restart(size_t nextLine);
    void StartServer();
    /// Waits in real time for the answers to open requests, so that a script doesn't depend on the machine's speed.
    void WaitForServer() const;

    Options options;
    std::vector<Line> lines;
    std::vector<std::string> allowed, errors;
    DateTime clock;

    DeviceStandIn device;
    Gpu::Window window;
    InputSource hands;
    SoundDevice sound{SoundDevice::Kind::None};
    std::unique_ptr<Tolvar::SDK::Network::LocalServer> server;
    std::unique_ptr<Game::Run> run;
    Object listener;  // for the log
    Vec2 finger;
    size_t current = 0;
};

}  // namespace Try
