/*
 * Reads the port, salts, lowest save level and avatar names from the game's JSON files and avatar
 * folder, and throws if a required value is missing.
 */
#include "Settings.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

namespace Server {

namespace {

nlohmann::json ReadJson(const std::filesystem::path& path) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error("Can't read " + path.string());
    return nlohmann::json::parse(file);
}

int ReadPort(const nlohmann::json& bundles) {
    for (const nlohmann::json& data : bundles.at("bundles").at(0).at("data")) {
        if (data.at("type") != "BundleDataServer") continue;
        const std::string address = data.at("address");
        return std::stoi(address.substr(address.rfind(':') + 1));
    }
    throw std::runtime_error("Bundles.json has no BundleDataServer");
}

}  // namespace

Settings Settings::Read(const std::filesystem::path& share) {
    const nlohmann::json network = ReadJson(share / "content/NetworkConfig.json");
    Settings settings;
    settings.port = ReadPort(ReadJson(share / "content/Bundles.json"));
    settings.salts = {{"Profile", network.at("profileSalt")},
                      {"Friend", network.at("friendSalt")},
                      {"Social", network.at("socialSalt")}};
    settings.minSaveLevel = network.at("_minSaveLevel");
    settings.avatarFolder = share / "avatars";
    for (const std::filesystem::path& file : std::filesystem::directory_iterator(settings.avatarFolder)) {
        // The key is the file name without its ending, so "fox.png" gives "fox".
        if (file.extension() == ".png") settings.avatarKeys.push_back(file.stem());
    }
    // A directory is listed in no fixed order, so sorting gives the same list at each start.
    std::ranges::sort(settings.avatarKeys);
    return settings;
}

}  // namespace Server
