#pragma once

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
#include "try/Screenplay.h"

namespace Try {

using namespace Engine;

struct Options {
    std::string script;
    std::string storeFolder;
    std::string singleScene;  // empty: the whole game
    int width = 1280, height = 720;
    uint64_t seed = 1;
    // For a game that was closed and goes on in a new process.
    size_t nextLine = 0;
    int64_t clock = 0;  // ticks of the wall clock
};

/// Plays the lines of a script with the game's own input, on a picture that nobody sees.
class Player {
public:
    explicit Player(Options givenOptions);
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;
    ~Player();

    /// False when a line failed: the reason is told and a picture lies beside the script's name.
    bool Play();

private:
    void Run(const Line& line);
    void Step(double seconds);
    void Wait(double seconds);
    void MoveFinger(int finger, Vec2 from, Vec2 to, double seconds);
    void Pinch(const Line& line);
    void MoveClock(double seconds);
    void WaitUntil(const std::string& text, double seconds);
    /// In a new process: nothing of this one is left over.
    [[noreturn]] void GoOnInNewProcess(size_t nextLine);
    std::string Get(const std::string& path) const;
    void Call(const Line& line) const;
    void NoteLog(const LogMessage& message);
    void SavePicture(const std::string& path) const;

    Options options;
    std::vector<Line> lines;
    std::vector<std::string> allowed, errors;
    DateTime clock;

    DeviceStandIn device;
    Gpu::Window window;
    InputSource hands;
    SoundDevice sound{SoundDevice::Kind::None};
    std::unique_ptr<Game::Run> run;
    Object listener;  // for the log
    Vec2 finger;
    size_t current = 0;
};

}  // namespace Try
