#pragma once

#include <string>

#include "core/config/PlatformType.h"
#include "engine/device/Device.h"
#include "engine/events/Event.h"

namespace Tolvar::SDK {

/// What the running build is.
class CurrentBundle {
public:
    static const std::string& identifier() { return Device::Current().application.packageId; }
    static const std::string& name() { return Device::Current().application.name; }
    static const std::string& version() { return Device::Current().application.version; }
    static std::string revision();

    /// The shop for which it is built. Designers' data name the main one, ANDROID, also on a computer.
    static PlatformType platform();
    static std::string PlatformName() { return SDK::PlatformName(platform()); }
    /// The system that it runs on.
    static PlatformType GetCommonPlatformType();

    /// The build and the device in some lines, for the log and for letters to the support.
    static std::string fullInfo();
    /// For those who have something to add to these lines.
    static StaticEvent<std::string&> InfoCollector;
};

}  // namespace Tolvar::SDK
