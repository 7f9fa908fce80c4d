#pragma once

#include <string>

#include "core/Core.h"

namespace Tolvar::SDK {

/// The outcome of showing one ad.
struct AdResult {
    /// Whether the ad counts as watched.
    bool isOK = false;
    std::string tag, network;
};

/// One paid impression of an ad.
struct AdInfo {
    std::string Platform;
    /// The network that filled the ad.
    std::string Source;
    double Revenue = 0;
    std::string Currency, Format, UnitName, Type, Placement, Provider;
};

}  // namespace Tolvar::SDK
