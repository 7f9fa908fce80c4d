#pragma once

#include <set>
#include <string>

#include "core/Core.h"
#include "engine/routines/Routine.h"

namespace Tolvar::SDK {

/// Finds out which other applications are installed. The answers are cached until the game is paused.
class ExternalAppTools {
public:
    /// Start-up hook.
    static void Init();
    /// Empties the cache and ends a running scan.
    static void ClearAppsCache();

    /// Fills an empty cache slowly, one package every 100 ms.
    static Routine<> CachePackages();
    /// Returns whether the package is installed, ignoring case. It ends a running scan and uses what that has found.
    static bool CheckPackageAppIsPresent(const std::string& package, bool launchIfPresent = false);
    /// Opens the link; the system decides which application handles it.
    static void OpenAppOrLink(const std::string& package, const std::string& url);

private:
    static void OnPaused(bool isPaused);

    static inline std::set<std::string> installedApps;  // in lower case
    static inline unsigned scanNumber = 0;              // a scan ends when this changes
};

}  // namespace Tolvar::SDK
