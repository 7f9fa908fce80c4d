#pragma once

#include <string>

#include "core/data/JsonObject.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK::Network {

/// A person on a social network.
struct SocialData {
    std::string socialID = {};
    int userId = 0;  // on the game server; 0 if unknown
    std::string name = {}, photoURL = {};
    Ref<Texture> Photo = {};

    /// Returns the folder for people's pictures, and the file in it for this person.
    static std::string basePath();
    std::string PhotoPath() const;
};

/// A game's identity on a social network.
struct SocialID {
    SocialID() = default;
    SocialID(std::string network, int number) : networkName(std::move(network)), id(number) {}
    explicit SocialID(const Shared<JsonObject>& saved);
    Shared<JsonObject> Serialize() const;

    std::string networkName;
    int id = 0;
};

/// A game on a social network.
struct SocialGame {
    std::string name;
    SocialID socialID;
    std::string gameId;

    Shared<JsonObject> Serialize() const;
};

}  // namespace Tolvar::SDK::Network
