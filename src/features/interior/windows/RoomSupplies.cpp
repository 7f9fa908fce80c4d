/*
 * Lists the player's counts of fixed currencies plus the items in the window's current price. The
 * price event rebuilds `shown`, and Redraw fills the list from it, also when the inventory
 * changes. Subscriptions last from OnEnable to OnDisable, so enabling again doesn't double them.
 */
#include "interior/windows/RoomSupplies.h"

#include <algorithm>

#include "gui/lists/GUIList.h"
#include "interior/windows/UIInteriorWindow.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void RoomSupplies::Describe(TypeBuilder<RoomSupplies>& type) {
    type.Base<Component>()
        .Field("window", &RoomSupplies::window)
        .Field("list", &RoomSupplies::list)
        .Field("currencies", &RoomSupplies::currencies);
}

void RoomSupplies::OnEnable() {
    if (!window || !list) return;
    shown = currencies;
    subscriptions.Add<&RoomSupplies::Redraw>(PlayerItems::ItemsUpdatedEventGlobal, this);
    subscriptions.Add(window->OnPriceUpdate, this, [this](IPriceProvider&, const ItemList& price) {
        // Starting over from the currencies drops the items of the previous price. With coins as
        // currency, a price of coins and paint gives coins, paint.
        shown = currencies;
        for (const Shared<Item>& item : price) {
            if (std::ranges::count(shown, item->Data()) == 0) shown.push_back(item->Data());
        }
        Redraw();
    });
    Redraw();
}

void RoomSupplies::Redraw() const {
    list->Clear();
    // Comes after Clear, so without a player the list is empty instead of outdated.
    if (!PlayerItems::Current()) return;
    for (const Ref<ItemData>& item : shown) {
        list->GetItem<ItemPrefab>()->Init(item, PlayerItems::Current()->ItemCount(item->ID()));
    }
}

}  // namespace Tolvar::SDK
