/*
 * Fills a list with one card per configured item, in a routine that first waits for the profile.
 * The gives flag decides whether this component loads that profile, how counts are shown and
 * whether a tap adds the item.
 */
#include "samples/ItemShelf.h"

#include "gui/lists/GUIList.h"
#include "itemgui/widgets/ItemPrefab.h"
#include "items/inventory/PlayerItems.h"
#include "player/profile/Player.h"

namespace Samples {

using namespace Tolvar::SDK;

void ItemShelf::Describe(TypeBuilder<ItemShelf>& type) {
    type.Base<Component>()
        .Field("list", &ItemShelf::list)
        .Field("items", &ItemShelf::items)
        .Field("gives", &ItemShelf::gives);
}

Routine<> ItemShelf::Fill() {
    if (gives) Player::Current()->LoadProfile({});
    // Without gives, something else must load the profile, or no card appears.
    co_await Until([] { return Player::Current()->Loaded(); });
    for (const ItemLight& item : items) {
        const Ref<ItemPrefab> card = list->GetItem<ItemPrefab>();
        card->Init(item.AsItem(), gives ? ItemPrefab::Counts::Plain : ItemPrefab::Counts::OfNeeded);
        // The item is captured by copy, so the handler doesn't depend on the loop's reference.
        if (gives) card->OnTapCustom.Add(this, [item](ItemPrefab& tapped) { Give(tapped, item); });
    }
}

void ItemShelf::Give(ItemPrefab& card, const ItemLight& item) {
    PlayerItems::Current()->AddItem(item.ID(), item.count, &card.GetObject(), ProcessMethod::NoCheck);
}

}  // namespace Samples
