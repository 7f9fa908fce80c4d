/*
 * Gives static access to a single network settings asset and applies the small rules that its raw
 * values need. Describe registers the stored fields, and the functions below read them through
 * Instance(). CheckServerUrl rewrites the address in the asset itself, and ServerUrl calls it
 * before returning a copy.
 */
#include "network/server/NetworkConfig.h"

#include <algorithm>

#include "core/extensions/ExternalAppTools.h"
#include "core/extensions/NativeTools.h"

namespace Tolvar::SDK::Network {

void NetworkConfig::Describe(TypeBuilder<NetworkConfig>& type) {
    type.Base<Asset>()
        .Field("RotatingApps", &NetworkConfig::rotatingApps)
        .Field("serverUrl", &NetworkConfig::serverUrl)
        .Field("mainBundleName", &NetworkConfig::mainBundleName)
        .Field("profileSalt", &NetworkConfig::profileSalt)
        .Field("friendSalt", &NetworkConfig::friendSalt)
        .Field("socialSalt", &NetworkConfig::socialSalt)
        .Field("deviceIdSalt", &NetworkConfig::deviceIdSalt)
        .Field("forumURL", &NetworkConfig::forumURL)
        .Field("websiteURL", &NetworkConfig::websiteURL)
        .Field("facebookGroupID", &NetworkConfig::facebookGroupID)
        .Field("helpEmail", &NetworkConfig::helpEmail)
        .Field("licenceAgreementURL", &NetworkConfig::licenceAgreementURL)
        .Field("privacyPolicyURL", &NetworkConfig::privacyPolicyURL)
        .Field("deeplinkBase", &NetworkConfig::deeplinkBase)
        .Field("deeplinkDesktopTarget", &NetworkConfig::deeplinkDesktopTarget)
        .Field("deeplinkTarget", &NetworkConfig::deeplinkTarget)
        .Field("deeplinkMinVersion", &NetworkConfig::deeplinkMinVersion)
        .Field("deeplinkSaltSuffix", &NetworkConfig::deeplinkSaltSuffix)
        .Field("avatars", &NetworkConfig::avatars)
        .Field("_saveTimeout", &NetworkConfig::saveTimeout)
        .Field("_minSaveLevel", &NetworkConfig::minSaveLevel)
        .Field("saveDataUseLevel", &NetworkConfig::saveDataUseLevel)
        .Field("saveDataItems", &NetworkConfig::saveDataItems);
}

std::string NetworkConfig::ServerUrl() {
    if (!Instance()) return {};
    CheckServerUrl();
    return Instance()->serverUrl;
}

void NetworkConfig::CheckServerUrl() {
    std::string& url = Instance()->serverUrl;
    if (url.starts_with("http:")) url.insert(url.find(':'), "s");
    // SendRequest puts its own slash after the address, so one left here would be doubled.
    if (url.ends_with('/')) url.pop_back();
}

void NetworkConfig::OpenForum() {
    const std::string& page = Instance()->facebookGroupID;
    // Without a page id the link would lead nowhere in particular, so neither application is tried
    // and the forum opens instead.
    const auto openIn = [&](const std::string& package, const std::string& link) {
        return !page.empty() && ExternalAppTools::CheckPackageAppIsPresent(package) &&
               NativeTools::OpenURL(link + page);
    };
    // The second application is tried if the first is absent or its link fails to open. The web
    // page is reached only when both give false.
    if (openIn("com.facebook.katana", "fb://page/") || openIn("com.facebook.lite", "fblite://page/")) return;
    NativeTools::OpenURL(Instance()->forumURL);
}

bool NetworkConfig::CanCheckApp(std::string_view bundle) {
    const std::vector<std::string>& apps = Instance()->rotatingApps;
    // The match is exact, including case, and an empty list gives false.
    return std::ranges::find(apps, bundle) != apps.end();
}

Ref<Texture> NetworkConfig::GetAvatar(std::string_view name) {
    Ref<Texture> first;
    for (const Ref<Texture>& avatar : Instance()->avatars) {
        if (avatar && avatar->Name() == name) return avatar;
        // Empty slots are passed over: with {none, "a", "b"}, a search for "c" returns "a".
        if (!first) first = avatar;
    }
    return first;
}

}  // namespace Tolvar::SDK::Network
