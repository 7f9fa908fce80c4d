/*
 * Builds the dialog that asks for a building's final price, and the notification that announces a
 * finished building. Both only prepare content: paying is left to the callback, and the messages
 * are returned to the caller.
 */
#include "entities/building/BuildPrompts.h"

#include <algorithm>

#include "core/localisation/ExLocalization.h"
#include "core/localisation/Language.h"
#include "entities/base/EntityData.h"
#include "gui/windows/GUIController.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void BuildPrompts::AskForFinalizePrice(const ItemList& price, const std::string& paymentTag, Action<> pay) {
    GUIController::Elements elements{GUIController::AddItemsListBuy(Language::Get("build_text"), price, paymentTag)};
    // Currencies are passed over, so a player who is short of coins alone gets no video button.
    const auto isLacking = [](const Shared<Item>& item) {
        return !item->Data()->Settings().IsCurrency && PlayerItems::Current()->NotEnought(*item) > 0;
    };
    const auto lacking = std::ranges::find_if(price, isLacking);
    if (lacking != price.end()) {
        // The video is offered for a single unit, however many are lacking.
        elements.push_back(GUIController::AddVideoButton("item_build", {}, MakeShared<Item>((*lacking)->ID(), 1)));
    }
    elements.push_back(GUIController::AddButtonDefault(Language::Get("complete"), std::move(pay)));
    GUIController::ShowDialog(Language::Get("build_title"), elements);
}

PushNotifications::Messages BuildPrompts::NotifyWhenFinished(const EntityData& building, int64_t seconds) {
    if (seconds <= 0) return {};
    return {{"build", seconds, "NOTIF_BUILD", {ExLocalization::CapitalLocalize(building.Title())}}};
}

}  // namespace Tolvar::SDK
