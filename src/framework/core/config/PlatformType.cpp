/*
 * Sorts platforms into groups, gives their display names and lists the members of a group.
 * AllTypes keeps no list of its own but asks Group about each named number, so changing Group
 * changes both lookups.
 */
#include "core/config/PlatformType.h"

#include "engine/types/Enumeration.h"

namespace Tolvar::SDK {

PlatformGroup Group(PlatformType platform) {
    switch (platform) {
        case PlatformType::ANDROID:
        case PlatformType::AMAZON:
        case PlatformType::SAMSUNG:
        case PlatformType::BAZAAR:
        case PlatformType::HUAWEI:
        case PlatformType::RUSTORE:
            return PlatformGroup::ANDROID;
        case PlatformType::IOS:
            return PlatformGroup::IOS;
        case PlatformType::MAC:
        case PlatformType::WIN:
            return PlatformGroup::STANDALONE;
        default:
            // Relies on the enum's numeric order: values from 11 to 17 count as web, so 14 gives
            // WEBGL, while NONE (0) and FAKE (100) give UNKNOWN.
            return platform >= PlatformType::WEB_YANDEX && platform <= PlatformType::WEB_VK ? PlatformGroup::WEBGL
                                                                                            : PlatformGroup::UNKNOWN;
    }
}

std::string PlatformName(PlatformType platform) {
    switch (platform) {
        case PlatformType::AMAZON:
            return "Amazon Appstore";
        case PlatformType::SAMSUNG:
            return "Galaxy Store";
        case PlatformType::HUAWEI:
            return "App Gallery";
        case PlatformType::RUSTORE:
            return "RuStore";
        case PlatformType::IOS:
            return "App Store";
        case PlatformType::WEB_YANDEX:
            return "Web Yandex";
        case PlatformType::WEB_FACEBOOK:
            return "Web Facebook";
        case PlatformType::WEB_OTHER:
            return "Web Games";
        case PlatformType::WEB_OK:
            return "Web Odnoklassniki";
        case PlatformType::WEB_MM:
            return "Web Moi Mir";
        case PlatformType::WEB_ALLGAMES:
            return "Web AllGames";
        // Serves ANDROID as well as every value without a case of its own, NONE included.
        default:
            return "Google Play";
    }
}

std::vector<PlatformType> AllTypes(PlatformGroup group) {
    std::vector<PlatformType> platforms;
    // FAKE has the highest number, so it ends the search. A platform numbered above it would not
    // be listed.
    for (int number = 0; number <= static_cast<int>(PlatformType::FAKE); ++number) {
        const auto platform = static_cast<PlatformType>(number);
        // The numbering has gaps, such as 3 and 6. Group puts those under UNKNOWN, so without this
        // check they would be listed as platforms of that group.
        const bool exists = !Enumeration::Of<PlatformType>().NameOf(number).empty();
        if (exists && Group(platform) == group) platforms.push_back(platform);
    }
    return platforms;
}

}  // namespace Tolvar::SDK
