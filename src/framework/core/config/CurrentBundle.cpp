/*
 * Reports which build, store and operating system the program runs as. The store comes from
 * SetPlatform or else autoPlatform, while GetCommonPlatformType depends on the device alone.
 * BundleManager uses both in its search, and supplies the revision and forced store in return.
 */
#include "core/config/CurrentBundle.h"

#include <fmt/format.h>

#include "core/config/BundleManager.h"
#include "core/extensions/NativeTools.h"
#include "core/localisation/Language.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

// Constant initialisation lets static initialisers in other source files subscribe, whatever order
// they run in.
constinit StaticEvent<std::string&> CurrentBundle::InfoCollector;

std::string CurrentBundle::revision() {
    const Ref<BundleManager> manager = BundleManager::Instance();
    return std::to_string(manager ? manager->Revision : 0);
}

PlatformType CurrentBundle::autoPlatform() {
    const Ref<BundleManager> manager = BundleManager::Instance();
    // Only a store of the Android group can be forced. A ForcePlatform of IOS is ignored and gives
    // ANDROID.
    const bool isForced = manager && Group(manager->ForcePlatform) == PlatformGroup::ANDROID;
    return isForced ? manager->ForcePlatform : PlatformType::ANDROID;
}

PlatformType CurrentBundle::GetCommonPlatformType() {
    switch (Device::Current().application.platform) {
        case Platform::Mac:
            return PlatformType::MAC;
        case Platform::Windows:
            return PlatformType::WIN;
        case Platform::Ios:
            return PlatformType::IOS;
        case Platform::Android:
            return PlatformType::ANDROID;
        case Platform::Web:
            return PlatformType::WEB_OTHER;
        case Platform::Linux:
            return PlatformType::FAKE;
    }
}

PlatformType CurrentBundle::GetPlatformByName(std::string_view platformName) {
    const Enumeration& platforms = Enumeration::Of<PlatformType>();
    const std::string upper = Utf8::ToUpper(platformName);
    const auto number = platforms.Parse(upper);  // also accepts digits, which are no name
    // Converting the number back to a name rejects digits: "ios" becomes "IOS" and matches, but
    // "3" yields a name that differs from "3".
    return number && platforms.NameOf(*number) == upper ? static_cast<PlatformType>(*number) : GetCommonPlatformType();
}

std::string CurrentBundle::fullInfo() {
    const Device& device = Device::Current();
    const DeviceFacts facts = device.Facts();
    // Arguments follow the order of the placeholders. Swapping two strings still compiles but
    // mislabels them.
    std::string text = fmt::format(
        "device: {} {} {} proc: {}\r\n"
        "memory: base {} video {}\r\n"
        "proc: {} MHz os: {}\r\n"
        "bundle: {} v.{}({}) for {} u{}\r\n"
        "inst: {} - {}  {}\r\n"
        "UDID: {}\r\nIMEI: {}\r\n"
        "lang: device: {}  game: {}",
        facts.model, facts.name, facts.type, facts.processor, facts.memoryMegabytes, facts.videoMegabytes,
        facts.processorMegahertz, facts.system, identifier(), version(), revision(),
        Value(platform()).To<std::string>(), EngineVersion, device.application.installer,
        device.application.InstallMode(), identifier(), facts.id, NativeTools::IMEI(), device.Language(),
        NameOf(Language::CurrentLanguage()));
    // The text has no final line break, so a listener must begin its addition with one.
    InfoCollector.Raise(text);
    return text;
}

}  // namespace Tolvar::SDK
