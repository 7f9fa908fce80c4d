/*
 * Builds the file paths of people's pictures and converts a game's social identity to JSON, with
 * the SocialID nested under "social".
 */
#include "network/social/SocialData.h"

#include "core/data/JSONHelper.h"
#include "engine/device/Device.h"
#include "engine/files/Files.h"

namespace Tolvar::SDK::Network {

std::string SocialData::basePath() { return Device::Current().application.dataFolder + "/FBTextures"; }

// SafeName is needed because a name can hold characters, such as a slash, that would change the
// path.
std::string SocialData::PhotoPath() const { return basePath() + '/' + Files::SafeName(name) + ".png"; }

// Reads the keys "net" and "id" that Serialize writes, so both must change together.
SocialID::SocialID(const Shared<JsonObject>& saved)
    : networkName(JSONHelper::Get<std::string>(saved, "net")), id(JSONHelper::Get<int>(saved, "id")) {}

Shared<JsonObject> SocialID::Serialize() const {
    return MakeShared<JsonObject>(JsonObject{{"id", id}, {"net", networkName}});
}

Shared<JsonObject> SocialGame::Serialize() const {
    return MakeShared<JsonObject>(JsonObject{{"name", name}, {"gameId", gameId}, {"social", socialID.Serialize()}});
}

}  // namespace Tolvar::SDK::Network
