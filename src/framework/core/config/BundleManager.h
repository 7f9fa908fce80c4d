#pragma once

#include <string_view>

#include "core/config/Bundle.h"
#include "core/config/DataManager.h"

namespace Tolvar::SDK {

/// Lists all builds of the game and finds the running one, from which services read their settings.
class BundleManager final : public Asset {
public:
    static void Describe(TypeBuilder<BundleManager>& type);
    static Ref<BundleManager> Instance() { return DataManager::Bundles(); }

    /// Overrides the platform for an Android store that uses the same build as the main one.
    PlatformType ForcePlatform = PlatformType::NONE;
    int Revision = 0;

    /// Returns the bundle of the running program; cached once found.
    static Ref<Bundle> CurrentBundle();
    /// Returns the bundle with this name for `platform`, falling back to the one for the current operating system.
    /// NONE stands for the current platform.
    static Ref<Bundle> FindBundle(std::string_view bundleName, PlatformType platform = PlatformType::NONE);
    /// Makes the game run as another build, for hosts that name the platform at run time.
    static void ChangeCurrentBundle(PlatformType platform, std::string_view bundleName);
    /// The settings of this class in the current build.
    template<class T>
    static Ref<T> GetData() {
        const Ref<Bundle> bundle = CurrentBundle();
        return bundle ? bundle->GetData<T>() : nullptr;
    }

private:
    static inline Ref<Bundle> current;
    std::vector<Shared<Bundle>> bundles;
};

}  // namespace Tolvar::SDK
