#pragma once

#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

/// Shows what the next size of a storage costs.
class StorageUpgradePreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<StorageUpgradePreset>& type);

    void OnCreate() override;

private:
    void StorageUpgrade(Storage& storage, const ItemList& forAdvert, const Ref<SceneObject>& object,
                        const GUIController::ExtendStorage& extend);

    StringLocale mobBubbleText = "mob_storage_upgrade_bubble",
                 mobBubbleButtonText = "mob_storage_upgrade_bubble_button";
    bool showConsumingEntitiesList = false;
    const Type* customRepairWindow = nullptr;  // opened instead, for the building called like the storage
};

}  // namespace Tolvar::SDK
