/*
 * Shows an item's picture with an owned/needed count and keeps it current while the bubble is
 * enabled. Init stores the item and the tap action. OnEnable refreshes and subscribes to the
 * player's items, NoteItems picks out the changes to this item, and OnDisable unsubscribes.
 */
#include "world/bubbles/ItemProgressBubble.h"

#include "engine/canvas/WorldLabel.h"
#include "engine/drawing/SpriteView.h"
#include "engine/text/NumberText.h"
#include "gui/fonts/FontColorSettings.h"
#include "items/inventory/PlayerItems.h"

namespace Tolvar::SDK {

void ItemProgressBubble::Describe(TypeBuilder<ItemProgressBubble>& type) {
    type.Base<Bubble>()
        .Field("CountText", &ItemProgressBubble::countText)
        .Field("ItemImage", &ItemProgressBubble::itemImage);
}

void ItemProgressBubble::Init(const ItemLight& neededItem, Action<> onTap) {
    needed = neededItem;
    tapped = std::move(onTap);
    Refresh();
}

void ItemProgressBubble::Refresh() {
    // The bubble can be enabled before Init, when there is no item to show yet.
    if (!needed.data) return;
    itemImage->SetSprite(needed.data->Icon());
    const double owned = PlayerItems::Current()->ItemCount(needed.ID());
    // Owning exactly the needed number is enough: 5 of 5 gets the good colour, 4 of 5 the bad one.
    countText->SetColor(needed.count <= owned ? FontColorSettings::GoodColor() : FontColorSettings::BadColor());
    countText->SetText(NumberText(owned).ToString() + "/" + NumberText(needed.count).ToString());
}

void ItemProgressBubble::NoteItems(int id) {
    if (id == needed.ID()) Refresh();
}

void ItemProgressBubble::OnTap() {
    if (tapped) tapped();
}

void ItemProgressBubble::OnEnable() {
    Bubble::OnEnable();
    const Ref<PlayerItems>& items = PlayerItems::Current();
    if (!items || !IsActiveAndEnabled()) return;
    Refresh();
    items->ItemsUpdatedEvent.Add<&ItemProgressBubble::NoteItems>(this);
}

void ItemProgressBubble::OnDisable() {
    Bubble::OnDisable();
    if (const Ref<PlayerItems>& items = PlayerItems::Current()) {
        items->ItemsUpdatedEvent.Remove<&ItemProgressBubble::NoteItems>(this);
    }
}

void ItemProgressBubble::OnDestroy() {
    // This releases whatever the action has captured.
    tapped = {};
    Bubble::OnDestroy();
}

}  // namespace Tolvar::SDK
