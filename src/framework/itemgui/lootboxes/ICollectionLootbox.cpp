/*
 * Collects the lootboxes on offer by raising an event whose listeners append to one list.
 */
#include "itemgui/lootboxes/ICollectionLootbox.h"

namespace Tolvar::SDK {

constinit StaticEvent<ICollectionLootbox::List&> ICollectionLootbox::OnListRequested;

ICollectionLootbox::List ICollectionLootbox::All() {
    List lootboxes;
    OnListRequested.Raise(lootboxes);
    return lootboxes;
}

}  // namespace Tolvar::SDK
