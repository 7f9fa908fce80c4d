#pragma once

#include <string>

#include "core/config/PlatformType.h"
#include "engine/device/Device.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// Information about the running build.
class CurrentBundle {
public:
    static const std::string& identifier() { return Device::Current().application.packageId; }
    static const std::string& name() { return Device::Current().application.name; }
    static const std::string& version() { return Device::Current().application.version; }
    static std::string revision();

    /// Returns the app store that the build is for. On desktops, content uses the main one, ANDROID.
    static PlatformType platform();
    static std::string PlatformName() { return SDK::PlatformName(platform()); }
    /// Returns the operating system that the game runs on.
    static PlatformType GetCommonPlatformType();

    /// Returns a multi-line description of the build and device, for the log and support mail.
    static std::string fullInfo();
    /// Raised by fullInfo, so that listeners can append lines.
    static StaticEvent<std::string&> InfoCollector;
};

}  // namespace Tolvar::SDK
