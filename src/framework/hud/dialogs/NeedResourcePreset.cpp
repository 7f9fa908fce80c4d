/*
 * Turns a shortage into a dialog that sells the missing items for gems or offers one for a video.
 * NeedResources restores the full requirement, and Show compares it with the inventory, both at
 * first and on each refresh. Show calls itself when the shortage has changed, so price and list
 * stay current.
 */
#include "hud/dialogs/NeedResourcePreset.h"

#include <algorithm>

#include "gui/windows/GUIManager.h"
#include "hud/dialogs/UIDialog.h"
#include "items/inventory/PlayerItems.h"
#include "items/payment/GamePricing.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void NeedResourcePreset::Describe(TypeBuilder<NeedResourcePreset>& type) {
    type.Name("NeedResourcePreset")
        .Base<UIDialogPreset>()
        .Field("useAdLimitations", &NeedResourcePreset::useAdLimitations)
        .Field("maxPriceForAd", &NeedResourcePreset::maxPriceForAd);
}

void NeedResourcePreset::OnCreate() {
    Payment::OnConfirmationRequested.Add<&NeedResourcePreset::NeedResources>(this);
    Payment::OnPaymentComplete.Add<&NeedResourcePreset::OnPaymentSuccess>();
}

// An empty request makes UIDialog close the open dialog.
void NeedResourcePreset::OnPaymentSuccess() { GUIController::ShowDialog({}); }

void NeedResourcePreset::NeedResources(const Payment::Shortage& shortage) {
    ItemList needed;
    for (const Shared<Item>& item : shortage.items) {
        // The shortage holds only the missing part. With 3 missing and 2 owned, the requirement is
        // 5; when one more arrives, comparing 5 with 3 gives the new shortage of 2.
        needed.push_back(MakeShared<Item>(item->ID(), item->Count() + PlayerItems::Current()->ItemCount(item->ID())));
    }
    Show(needed, shortage.accept, shortage.decline, shortage.tag);
}

void NeedResourcePreset::Show(const ItemList& needed, const Action<>& accept, const Action<>& decline,
                              const PaymentTag& tag) {
    const ItemList missing = PlayerItems::Current()->NotEnought(needed);
    GUIController::Elements elements;
    AddCaption(elements, titleText.Text());  // Without a separate label, the title suffices.
    elements.push_back(GUIController::AddItemsList({}, missing));
    if (const Shared<Item> item = ItemForAdvert(missing)) {
        elements.push_back(GUIController::AddVideoButton(VideoTag(tag), {}, MakeShared<Item>(item->ID(), 1)));
    }
    AddAnswer(elements, accept, MakeShared<Item>(Item::Gem(), GamePricing::ItemPrice(missing)));

    const Ref<UIDialog> dialog = GUIManager::GetWindow<UIDialog>();
    // Captures copies, because the parameters are references and the callback outlives this call.
    const auto refresh = [=, this] {
        const ItemList missingNow = PlayerItems::Current()->NotEnought(needed);
        if (missingNow.empty()) {
            // ExecuteAndClose drops the cancel action, so decline doesn't run as well.
            dialog->ExecuteAndClose(accept);
        } else if (!std::ranges::equal(missing, missingNow,
                                       [](const auto& a, const auto& b) { return a->IsIdentical(*b); })) {
            // The payment is still pending, so its decline must be taken off before Show replaces
            // the dialog, which would otherwise run it.
            dialog->CallOnReplace({});
            Show(needed, accept, decline, tag);
        }
    };
    GUIController::ShowDialog(titleText.Text(), elements, decline, Action<>(this, refresh));
    // Items that arrive later must not complete a payment whose dialog is no longer visible.
    if (dialog && dialog->IsOpened()) {
        // Must follow ShowDialog, which runs the replace action it finds. Set earlier, it would
        // decline this very payment.
        dialog->CallOnReplace(decline);
    } else if (decline) {
        decline();
    }
}

/// Returns the first missing item that is neither a currency nor too expensive.
Shared<Item> NeedResourcePreset::ItemForAdvert(const ItemList& missing) const {
    const auto found = std::ranges::find_if(missing, [&](const Shared<Item>& item) {
        // With a limit of 10 gems, an item priced at 10 still qualifies and one at 11 doesn't.
        return !item->Data()->Settings().IsCurrency &&
               (!useAdLimitations || GamePricing::ItemPrice(*item) <= maxPriceForAd);
    });
    return found != missing.end() ? *found : nullptr;
}

}  // namespace Tolvar::SDK
