#pragma once

#include <string>
#include <vector>

#include "core/Core.h"

namespace Tolvar::SDK {

/// The app stores and operating systems that the game is built for.
enum class PlatformType {
    NONE = 0,
    ANDROID = 1,
    AMAZON = 2,
    SAMSUNG = 4,
    BAZAAR = 5,
    MAC = 7,
    IOS = 8,
    WIN = 9,
    WEB_YANDEX = 11,
    WEB_FACEBOOK = 12,
    WEB_OTHER = 13,
    WEB_OK = 14,
    WEB_MM = 15,
    WEB_ALLGAMES = 16,
    WEB_VK = 17,
    WEB_CG = 18,
    WEB_TG = 19,
    HUAWEI = 26,
    RUSTORE = 27,
    FAKE = 100
};

enum class PlatformGroup : uint8_t { UNKNOWN, ANDROID, IOS, WEBGL, STANDALONE };

PlatformGroup Group(PlatformType platform);
/// Returns the platforms of a group in ascending order.
std::vector<PlatformType> AllTypes(PlatformGroup group);
/// Returns the store's display name.
std::string PlatformName(PlatformType platform);

}  // namespace Tolvar::SDK
