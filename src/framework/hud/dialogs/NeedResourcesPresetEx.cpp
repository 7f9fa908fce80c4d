/*
 * Offers the missing items for gems, or a video that grants a configurable amount of one of them.
 * The list is fixed when the dialog opens: no refresh action is passed, so inventory changes don't
 * rebuild it. AfterVideo decides whether the video has settled the payment.
 */
#include "hud/dialogs/NeedResourcesPresetEx.h"

#include "gui/windows/GUIManager.h"
#include "hud/dialogs/UIDialog.h"
#include "items/payment/GamePricing.h"

namespace Tolvar::SDK {

void NeedResourcesPresetEx::Describe(TypeBuilder<NeedResourcesPresetEx>& type) {
    type.Base<UIDialogPreset>().Field("customAdAmount", &NeedResourcesPresetEx::customAdAmount);
}

void NeedResourcesPresetEx::OnCreate() {
    Payment::OnConfirmationRequested.Add<&NeedResourcesPresetEx::NeedResources>(this);
    Payment::OnPaymentComplete.Add(this, [] { GUIController::ShowDialog({}); });
}

Shared<Item> NeedResourcesPresetEx::GetAdItem(const ItemList& missing) const {
    for (const Shared<Item>& item : missing) {
        // A custom amount takes effect even for a currency. An amount of zero also ends the
        // search, and NeedResources then shows no video button, even if later items would qualify.
        const auto custom = std::ranges::find(customAdAmount, item->ID(), &ItemLight::ID);
        if (custom != customAdAmount.end()) return custom->AsItem();
        if (!item->Data()->Settings().IsCurrency) return MakeShared<Item>(item->ID(), 1);
    }
    return nullptr;
}

void NeedResourcesPresetEx::NeedResources(const Payment::Shortage& shortage) {
    GUIController::Elements elements;
    const std::string caption = AddCaption(elements, titleText.Text());
    elements.push_back(GUIController::AddItemsList(caption, shortage.items));
    if (const Shared<Item> item = GetAdItem(shortage.items); item && item->Count() > 0) {
        // Holds its own copy of the shortage, since the parameter is gone by the time the video
        // ends.
        const Action<> finish(this, [shortage, item] { AfterVideo(shortage, *item); });
        elements.push_back(GUIController::AddVideoButton(VideoTag(shortage.tag), finish, item));
    }
    AddAnswer(elements, shortage.accept, MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(shortage.items)));
    GUIController::ShowDialog(titleText.Text(), elements, shortage.decline);

    if (const Ref<UIDialog> dialog = GUIManager::GetOpened<UIDialog>()) {
        // Set after ShowDialog, because showing a dialog runs the replace action left by the
        // previous one.
        dialog->CallOnReplace(shortage.decline);
    } else if (shortage.decline) {
        shortage.decline();
    }
}

// A video counts as one missing item, however many it granted.
void NeedResourcesPresetEx::AfterVideo(const Payment::Shortage& shortage, const Item& granted) {
    const Ref<UIDialog> dialog = GUIManager::GetOpened<UIDialog>();
    const ItemList& missing = shortage.items;
    // One missing item of the granted kind completes the payment. With 3 missing, or two kinds
    // missing, the windows close without accepting.
    if (dialog && missing.size() == 1 && *missing.front() == granted && missing.front()->Count() == 1) {
        dialog->ExecuteAndClose(shortage.accept);
    } else {
        GUIManager::CloseAllWindows();
    }
}

}  // namespace Tolvar::SDK
