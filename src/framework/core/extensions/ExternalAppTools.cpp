/*
 * Answers from a set of installed package names, filled either gradually by CachePackages or at
 * once by a check that finds it empty. Both raise `scanNumber`, as does clearing, and a suspended
 * scan stops when it sees a number other than its own. Pausing clears the set, so the next fill
 * picks up applications installed or removed in the meantime.
 */
#include "core/extensions/ExternalAppTools.h"

#include "core/extensions/NativeTools.h"
#include "core/runtime/Delay.h"
#include "engine/log/Log.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

void ExternalAppTools::Init() { Delay::OnPaused.Add<&ExternalAppTools::OnPaused>(); }

void ExternalAppTools::OnPaused(bool isPaused) {
    if (isPaused) ClearAppsCache();
}

void ExternalAppTools::ClearAppsCache() {
    installedApps.clear();
    ++scanNumber;
}

Routine<> ExternalAppTools::CachePackages() {
    if (!installedApps.empty()) co_return;
    constexpr double Pause = 0.1;
    const unsigned scan = ++scanNumber;
    const std::vector<std::string> packages = Device::Current().InstalledPackages();
    co_await RealSeconds(Pause);
    for (const std::string& package : packages) {
        co_await RealSeconds(Pause);
        // This has to follow the wait, because the set may have been cleared or filled while the
        // routine was suspended, and `packages` would then be an outdated list.
        if (scan != scanNumber) co_return;
        if (!Utf8::Trim(package).empty()) installedApps.insert(Utf8::ToLower(package));
    }
}

bool ExternalAppTools::CheckPackageAppIsPresent(const std::string& package, bool launchIfPresent) {
    ++scanNumber;
    if (installedApps.empty()) {
        for (const std::string& name : Device::Current().InstalledPackages()) installedApps.insert(Utf8::ToLower(name));
    }
    const bool isPresent = installedApps.contains(Utf8::ToLower(package));
    // A failed launch is only logged; the result still says that the package is present.
    if (isPresent && launchIfPresent && !Device::Current().LaunchPackage(package)) {
        Log::Error("ExternalAppTools: {{{}}} Launch error! The system refused to start it", package);
    }
    return isPresent;
}

void ExternalAppTools::OpenAppOrLink(const std::string&, const std::string& url) { NativeTools::OpenURL(url); }

}  // namespace Tolvar::SDK
