#pragma once

#include "core/data/TypeSerialized.h"
#include "hud/dialogs/UIDialogPreset.h"

namespace Tolvar::SDK {

/// Shows the price of a storage's next upgrade.
class StorageUpgradePreset final : public UIDialogPreset {
public:
    static void Describe(TypeBuilder<StorageUpgradePreset>& type);

    void OnCreate() override;

private:
    void StorageUpgrade(const GUIController::StorageUpgradeRequest& request);

    StringLocale mobBubbleText = "mob_storage_upgrade_bubble",
                 mobBubbleButtonText = "mob_storage_upgrade_bubble_button";
    bool showConsumingEntitiesList = false;
    /// If set, opened instead of the dialog for the building named after the storage.
    TypeSerialized customRepairWindow = nullptr;
};

}  // namespace Tolvar::SDK
