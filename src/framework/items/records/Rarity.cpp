/*
 * Converts between rarity tags and indexes through the item database. Without a database, the
 * constructor keeps index 0 and RarityName returns a message in place of a name.
 */
#include "items/records/Rarity.h"

#include <algorithm>

#include "core/extensions/ExList.h"
#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {

Rarity::Rarity(std::string_view tag) : index(0) {
    if (const Ref<ItemDatabase> database = ItemDatabase::Instance()) {
        index = std::max(ExList::IndexOf(database->RarityTags(), std::string(tag)), 0);
    }
}

std::string Rarity::RarityName() const {
    const Ref<ItemDatabase> database = ItemDatabase::Instance();
    return database ? ExList::GetClamped(database->RarityTags(), index) : "ItemDatabase not found";
}

}  // namespace Tolvar::SDK
