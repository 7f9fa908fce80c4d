/*
 * Shows what the next upgrade of a storage costs, with optional ways to get there: a list of
 * consuming entities and a video for a lacking item. A configured repair window takes the place of
 * the whole dialog. The callbacks outlive the request, so they hold the storage and copies of the
 * request's fields.
 */
#include "hud/dialogs/StorageUpgradePreset.h"

#include <algorithm>

#include "core/data/NumberShortener.h"
#include "core/localisation/ExLocalization.h"
#include "entities/registry/PlayerEntities.h"
#include "entities/windows/EntityWindowBase.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void StorageUpgradePreset::Describe(TypeBuilder<StorageUpgradePreset>& type) {
    type.Name("StorageUpgradePreset")
        .Base<UIDialogPreset>()
        .Field("mobBubbleText", &StorageUpgradePreset::mobBubbleText)
        .Field("mobBubbleButtonText", &StorageUpgradePreset::mobBubbleButtonText)
        .Field("showConsumingEntitiesList", &StorageUpgradePreset::showConsumingEntitiesList)
        .Field("customRepairWindow", &StorageUpgradePreset::customRepairWindow);
}

void StorageUpgradePreset::OnCreate() {
    GUIController::OnStorageUpgradeRequested.Add<&StorageUpgradePreset::StorageUpgrade>(this);
}

void StorageUpgradePreset::StorageUpgrade(const GUIController::StorageUpgradeRequest& request) {
    Storage& storage = request.storage;
    const ItemList& forAdvert = request.forAdvert;
    // Shares ownership, so the storage stays valid for callbacks that run long after this method
    // has returned.
    const Shared<Storage> held(&storage);
    if (customRepairWindow != nullptr) {
        const auto window = Cast<EntityWindowBase>(GUIManager::GetWindow(*customRepairWindow));
        if (window) window->Open(PlayerEntities::Current()->GetEntity(storage.StorageName()), held);
        return;
    }
    // Builds the same request again, so sizes, price and lacking item are read anew. It serves
    // both as the way back from the list of consuming entities and as the refresh action.
    const Action<> askAgain(this, [this, held, forAdvert, object = request.object, extend = request.extend] {
        StorageUpgrade({*held, forAdvert, object, extend});
    });

    const std::string title = titleText.Get({ToStringShortened(storage.NextSize())});
    GUIController::Elements elements;
    const std::string caption = AddCaption(elements, title);
    elements.push_back(GUIController::AddStorageProgressbar(storage.Size(), storage.NextSize(), storage.StorageIcon()));
    elements.push_back(
        GUIController::AddItemsListBuy(caption, storage.UpgradePrice(), storage.ActiveSize().PaymentTag()));
    if (showConsumingEntitiesList) {
        elements.push_back(GUIController::AddMobWithButton(
            mobBubbleText.Text(), mobBubbleButtonText.Text(),
            Action<>(this, [askAgain] { GUIController::ShowConsumingEntities(askAgain); })));
    }
    // Finds the first item that the player can't pay in full, leaving out currencies. If 5 of one
    // item are needed and owned, and 4 of the next are needed but 1 is owned, the video offers one
    // of the second.
    const auto lacking = std::ranges::find_if(forAdvert, [](const Shared<Item>& item) {
        return !item->Data()->Settings().IsCurrency && !PlayerItems::Current()->CanRemoveItem(*item);
    });
    if (lacking != forAdvert.end()) {
        elements.push_back(
            GUIController::AddVideoButton(videoButtonActionID, {}, MakeShared<Item>((*lacking)->ID(), 1)));
    }
    AddAnswer(elements,
              Action<>(this, [held, object = request.object, extend = request.extend] { extend(*held, object); }));
    // Nothing is pending when the player cancels, so there is no cancel action. Each inventory
    // update runs askAgain while the dialog is open; UIDialog drops it on closing, or the dialog
    // would come back.
    GUIController::ShowDialog(ExLocalization::CapitalLocalize(storage.StorageName()), elements, {}, askAgain);
}

}  // namespace Tolvar::SDK
