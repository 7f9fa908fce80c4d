/*
 * Fills the start parameters from one JSON object: the platform and bundle come from its top
 * level, the identifiers and the currency from nested sections.
 */
#include "core/config/PlatformParams.h"

#include <fmt/format.h>

#include "core/config/CurrentBundle.h"
#include "core/data/JsonFormatter.h"
#include "core/data/JSONHelper.h"

namespace Tolvar::SDK {

PlatformParams::PlatformParams(std::string_view json) {
    const Shared<JsonObject> all = TryParseObject(json);
    // Platform then stays NONE, which WebListener::Initialized() reads as not initialized.
    if (!all) return;
    const auto text = [&](const char* section, const char* key) {
        return JSONHelper::Get<std::string>(JSONHelper::Get<Shared<JsonObject>>(all, section), key);
    };
    Platform = CurrentBundle::GetPlatformByName(all->Get("Platform").Text());
    BundleName = all->Get("Bundle").Text();
    // The flag sits at the top level, not inside "PlayerPrefs", yet it counts only if that section
    // is an object and the flag reads as exactly "1".
    AllPrefsAreString =
        all->Get("PlayerPrefs").Map() != nullptr && JSONHelper::Get<std::string>(all, "AllPrefsAreString") == "1";
    ADSCompanyId = text("Ads", "CompanyId");
    InterstitialId = text("Ads", "InterstitialId");
    FullScreenId = text("Ads", "FullScreenId");
    SocialAppId = text("Social", "AppId");
    ViralFunctions = text("Social", "Functions");
    // Without an "IAP" object the lookup is skipped, so that the default "UNK" isn't overwritten.
    if (all->Get("IAP").Map() != nullptr) Currency = text("IAP", "Currency");
}

std::string PlatformParams::ToString() const {
    return fmt::format(
        "platform: {}\r\n bundle: {}\r\nADSCompanyId: {}\r\nInterstitialId: {}\r\nFullScreenId: {}\r\n"
        "SocialAppId: {}\r\nAllPrefsAreString: {}\r\nFunctions: {}\r\n",
        Value(Platform).To<std::string>(), BundleName, ADSCompanyId, InterstitialId, FullScreenId, SocialAppId,
        AllPrefsAreString ? "True" : "False", ViralFunctions);
}

}  // namespace Tolvar::SDK
