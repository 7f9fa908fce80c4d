#pragma once

#include <string>
#include <string_view>

#include "core/config/PlatformType.h"

namespace Tolvar::SDK {

/// The start parameters that a hosting web page passes to the game.
struct PlatformParams {
    PlatformParams() = default;
    /// Reads the page's JSON. Malformed text gives the defaults.
    explicit PlatformParams(std::string_view json);

    PlatformType Platform = PlatformType::NONE;
    std::string BundleName, ADSCompanyId, InterstitialId, FullScreenId, SocialAppId;
    bool AllPrefsAreString = false;
    std::string Currency = "UNK", ViralFunctions;

    std::string ToString() const;
};

}  // namespace Tolvar::SDK
