#pragma once

#include <string_view>

#include "core/config/Bundle.h"
#include "core/config/DataManager.h"

namespace Tolvar::SDK {

/// Lists all builds of the game and finds the one that runs, where services read their settings.
class BundleManager final : public DataAssetInstance<BundleManager> {
public:
    static void Describe(TypeBuilder<BundleManager>& type);

    /// For a shop of the Android group, whose build is the same as the main one.
    PlatformType ForcePlatform = PlatformType::NONE;
    int Revision = 0;

    /// That of the running program, remembered once it is found.
    static Ref<Bundle> CurrentBundle();
    /// The build of this name for the platform, else for the system that the game runs on.
    static Ref<Bundle> FindBundle(std::string_view bundleName, PlatformType platform);
    /// The settings of this class in the current build.
    template<class T>
    static Ref<T> GetData() {
        const Ref<Bundle> bundle = CurrentBundle();
        return bundle ? bundle->GetData<T>() : nullptr;
    }

private:
    std::vector<Shared<Bundle>> bundles;
};

}  // namespace Tolvar::SDK
