#pragma once

#include <memory>
#include <string>

namespace Engine {
class PreferenceStore;
}

namespace Game {

using namespace Engine;

struct RunSettings {
    std::string contentFolders = {};  // with colons between
    std::string storeFolder = {};
    std::string singleScene = {};  // to look at this one alone, without a player's profile
    uint64_t seed = 0;
};

/// The game from its start to its end. Whoever makes it has made the device, the window, the input and the sound
/// device before, or left out what isn't needed.
class Run {
public:
    explicit Run(const RunSettings& settings);
    Run(const Run&) = delete;
    Run& operator=(const Run&) = delete;
    /// Quits properly: everybody is told first and can save.
    ~Run();

    /// All classes and layers that content may name.
    static void RegisterTypes();

    /// One frame that takes so many real seconds.
    void Step(double seconds);

private:
    std::unique_ptr<PreferenceStore> store;
};

}  // namespace Game
