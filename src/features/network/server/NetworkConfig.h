#pragma once

#include <string>
#include <vector>

#include "core/config/DataManager.h"
#include "engine/drawing/Texture.h"

namespace Tolvar::SDK::Network {

/// The game server's address, the game's public links, and the settings of deep links and cloud saves. The static
/// accessors read the asset listed in the DataManager; all but ServerUrl throw if there is none.
class NetworkConfig final : public DataAssetInstance<NetworkConfig> {
public:
    static void Describe(TypeBuilder<NetworkConfig>& type);

    static constexpr std::string_view DisableEditorLogging = "NETWORK_MUTE_LOGS";
    /// The key in "gl_data" under which the server sends its MinSaveLevel.
    static constexpr std::string_view MinSaveLvlKey = "minsavelvl";

    /// Returns the base address after CheckServerUrl, or an empty string if the game has no server.
    static std::string ServerUrl();
    /// Changes "http:" to "https:" in the stored address and drops one trailing slash.
    static void CheckServerUrl();
    static const std::string& MainBundleName() { return Instance()->mainBundleName; }

    /// Return the salts that sign the requests to the server's three services, and the salt of new device ids.
    static const std::string& ProfileSalt() { return Instance()->profileSalt; }
    static const std::string& FriendSalt() { return Instance()->friendSalt; }
    static const std::string& SocialSalt() { return Instance()->socialSalt; }
    static const std::string& DeviceIdSalt() { return Instance()->deviceIdSalt; }

    static const std::string& HelpEmail() { return Instance()->helpEmail; }
    static const std::string& LicenceAgreementURL() { return Instance()->licenceAgreementURL; }
    static const std::string& PrivacyPolicyURL() { return Instance()->privacyPolicyURL; }
    static const std::string& WebsiteURL() { return Instance()->websiteURL; }
    /// Opens the game's page in an installed social application, or else the forum's web page.
    static void OpenForum();

    static const std::string& DeeplinkBase() { return Instance()->deeplinkBase; }
    static const std::string& DeeplinkTarget() { return Instance()->deeplinkTarget; }
    static const std::string& DeeplinkDesktopTarget() { return Instance()->deeplinkDesktopTarget; }
    static const std::string& DeeplinkMinVersion() { return Instance()->deeplinkMinVersion; }
    static std::string DeeplinkSalt() { return MainBundleName() + Instance()->deeplinkSaltSuffix; }

    /// Returns the least time between two cloud saves, in seconds.
    static int SaveTimeout() { return Instance()->saveTimeout; }
    static int MinSaveLevel() { return Instance()->minSaveLevel; }
    static void SetMinSaveLevel(int level) { Instance()->minSaveLevel = level; }
    /// Return whether a cloud save's summary holds the player's level, and the items whose counts it holds.
    static bool SaveDataUseLevel() { return Instance()->saveDataUseLevel; }
    static const std::vector<std::string>& SaveDataItems() { return Instance()->saveDataItems; }

    /// Returns whether an install reward may check for the application with this bundle id.
    static bool CanCheckApp(std::string_view bundle);
    /// Returns the stock avatar called `name`, else the first one, or none if there are no avatars.
    static Ref<Texture> GetAvatar(std::string_view name);
    const std::vector<Ref<Texture>>& Avatars() const { return avatars; }

private:
    std::vector<std::string> rotatingApps;
    std::string serverUrl, mainBundleName;
    std::string profileSalt, friendSalt, socialSalt, deviceIdSalt;
    std::string forumURL, websiteURL, facebookGroupID, helpEmail, licenceAgreementURL, privacyPolicyURL;
    std::string deeplinkBase, deeplinkDesktopTarget, deeplinkTarget, deeplinkMinVersion, deeplinkSaltSuffix;
    std::vector<Ref<Texture>> avatars;
    int saveTimeout = 960;
    int minSaveLevel = 5;
    bool saveDataUseLevel = true;
    std::vector<std::string> saveDataItems;
};

}  // namespace Tolvar::SDK::Network
