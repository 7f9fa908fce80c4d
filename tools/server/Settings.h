#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

namespace Server {

/// What the server shares with the game. It is read from the game's installed content, so that the two always agree.
struct Settings {
    /// Reads the folder `share/town`. Throws if a setting is missing.
    static Settings Read(const std::filesystem::path& share);

    int port = 0;
    /// The signing salts by the name of the service.
    std::map<std::string, std::string, std::less<>> salts;
    int minSaveLevel = 0;
    std::filesystem::path avatarFolder;
    std::vector<std::string> avatarKeys;
};

}  // namespace Server
