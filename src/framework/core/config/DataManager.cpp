/*
 * Loads the central asset list on first use and searches it by class. Bundles bypasses that list.
 */
#include "core/config/DataManager.h"

#include "core/config/BundleManager.h"

namespace Tolvar::SDK {

void DataManager::Describe(TypeBuilder<DataManager>& type) {
    type.Name("Tolvar.SDK.DataManager").Base<Asset>().Field("allAssets", &DataManager::allAssets);
}

Ref<DataManager> DataManager::Instance() {
    // A failed load isn't remembered, so the next call tries again.
    if (!instance) instance = Assets::Get<DataManager>("DataManager");
    return instance;
}

Ref<BundleManager> DataManager::Bundles() { return Assets::Get<BundleManager>("Bundles"); }

Asset* DataManager::Get(const Type& type) {
    const Ref<DataManager> manager = Instance();
    if (!manager) return nullptr;
    for (const Ref<Asset>& asset : manager->allAssets) {
        // Comparing addresses of type descriptors matches the exact class; an asset of a subclass
        // is passed over.
        if (asset && &asset->GetType() == &type) return asset.Get();
    }
    return nullptr;
}

}  // namespace Tolvar::SDK
