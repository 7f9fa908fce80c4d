/*
 * Finds the bundle that fits a package id and platform. CurrentBundle caches what FindBundle
 * returns, ChangeCurrentBundle replaces that cached value, and GetData reads service settings
 * through it.
 */
#include "core/config/BundleManager.h"

#include "core/config/CurrentBundle.h"
#include "engine/log/Log.h"

namespace Tolvar::SDK {

void BundleManager::Describe(TypeBuilder<BundleManager>& type) {
    type.Name("Tolvar.SDK.BundleManager")
        .Base<Asset>()
        .Field("ForcePlatform", &BundleManager::ForcePlatform)
        .Field("Revision", &BundleManager::Revision)
        .Field("bundles", &BundleManager::bundles);
}

Ref<Bundle> BundleManager::CurrentBundle() {
    // A failed search leaves null here, so the next call searches and logs again.
    if (!current) current = FindBundle(SDK::CurrentBundle::identifier());
    return current;
}

Ref<Bundle> BundleManager::FindBundle(std::string_view bundleName, PlatformType platform) {
    const Ref<BundleManager> manager = Instance();
    if (!manager) return nullptr;
    if (platform == PlatformType::NONE) platform = SDK::CurrentBundle::platform();
    const PlatformType common = SDK::CurrentBundle::GetCommonPlatformType();
    bool isKnown = false;
    Ref<Bundle> second;
    for (const Shared<Bundle>& bundle : manager->bundles) {
        if (!bundle || bundle->BundleName != bundleName) continue;
        if (bundle->Platform == platform) return bundle;
        // This candidate is only remembered, because an exact match may follow. On Windows with no
        // override, an ANDROID bundle wins over a WIN bundle listed before it.
        if (bundle->Platform == common && !second) second = bundle;
        isKnown = true;
    }
    if (!isKnown) {
        Log::Warning("There is no bundles for {}", bundleName);
    } else if (!second) {
        Log::Error("Bundle {} for {} is not set!", bundleName, Value(common).To<std::string>());
    }
    return second;
}

void BundleManager::ChangeCurrentBundle(PlatformType platform, std::string_view bundleName) {
    // If nothing is found, `current` becomes null and the next CurrentBundle searches by the
    // program's own package id.
    current = FindBundle(bundleName, platform);
    Log::Info("Found bundle: {}", current ? current->ToString() : "");
    SDK::CurrentBundle::SetPlatform(platform);
}

}  // namespace Tolvar::SDK
