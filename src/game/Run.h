#pragma once

#include <memory>
#include <string>

namespace Engine {
class PreferenceStore;
}

namespace Game {

using namespace Engine;

inline constexpr const char* Version = "1.0";

struct RunSettings {
    std::string contentFolders = {};  // separated by colons
    std::string storeFolder = {};
    std::string singleScene = {};  // if set, only this scene is loaded, without a profile
    uint64_t seed = 0;
    /// If not set, no lesson starts by itself. Tests and measurements use that.
    bool startsLessons = true;
    /// If set, these replace the game server's address and certificate file in the bundle.
    std::string serverAddress = {}, serverCertificate = {};
};

/// One run of the game, from start to quit. The caller first creates the device, the window, the input source and the
/// sound device; any that isn't needed may be left out.
class Run {
public:
    /// Throws, with a message for the player, if the store is in use or can't be read.
    explicit Run(const RunSettings& settings);
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;
    /// Raises the quit notice, so that the profile is saved, and then destroys all scenes.
    ~Run();

    /// Runs one frame that lasts `seconds` of real time.
    void Step(double seconds);

private:
    std::unique_ptr<PreferenceStore> store;
};

}  // namespace Game
