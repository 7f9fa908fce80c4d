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
    static PlatformType platform() { return chosenPlatform != PlatformType::NONE ? chosenPlatform : autoPlatform(); }
    /// Overrides the platform. NONE restores autoPlatform.
    static void SetPlatform(PlatformType newPlatform) { chosenPlatform = newPlatform; }
    static PlatformType autoPlatform();
    static void Reset() { SetPlatform(PlatformType::NONE); }
    static std::string PlatformName() { return SDK::PlatformName(platform()); }
    /// Returns the operating system that the game runs on.
    static PlatformType GetCommonPlatformType();
    /// Parses a platform's name, ignoring case. An unknown name gives GetCommonPlatformType.
    static PlatformType GetPlatformByName(std::string_view platformName);
    static bool IsAndroid(PlatformType type) { return Group(type) == PlatformGroup::ANDROID; }
    static bool IsWeb(PlatformType type) { return Group(type) == PlatformGroup::WEBGL; }

    /// Returns a multi-line description of the build and device, for the log and support mail.
    static std::string fullInfo();
    /// Raised by fullInfo, so that listeners can append lines.
    static StaticEvent<std::string&> InfoCollector;

private:
    static inline PlatformType chosenPlatform = PlatformType::NONE;
};

}  // namespace Tolvar::SDK
