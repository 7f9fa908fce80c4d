/*
 * Answers questions about an item record: its gem price, tags, rarity, producibility and storage
 * weight. Tag queries read the item's bit mask by the tag order of the item database, so they are
 * valid only after that database has been filled. The weight functions work purely from the counts
 * passed in.
 */
#include "items/records/ItemData.h"

#include <cmath>

#include "engine/assets/Template.h"
#include "engine/drawing/Sprite.h"
#include "items/records/ItemDatabase.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

void ItemCategorySettings::Describe(TypeBuilder<ItemCategorySettings>& type) {
    type.Base<DatabaseSettings>()
        .Field("isSeed", &ItemCategorySettings::IsSeed)
        .Field("isUnique", &ItemCategorySettings::IsUnique)
        .Field("isCurrency", &ItemCategorySettings::IsCurrency)
        .Field("dropEffect", &ItemCategorySettings::DropEffect)
        .Field("descriptions", &ItemCategorySettings::DefaultDescriptions);
}

StaticEvent<const ItemData&, bool&> ItemData::OnCanBeProduced, ItemData::OnProductionLocked;

void ItemData::Describe(TypeBuilder<ItemData>& type) {
    type.Name("Tolvar.SDK.ItemData")
        .Base<DatabaseEntry>()
        .Field("level", &ItemData::level)
        .Field("price", &ItemData::BasicPrice)
        .Field("time", &ItemData::BasicTime)
        .Field("experience", &ItemData::ExpOnUse)
        .Field("tags", &ItemData::tags)
        .Field("weight", &ItemData::Weight)
        .Field("iconDrop", &ItemData::iconDrop)
        .Field("objectTemplate", &ItemData::objectTemplate)
        .Field("descriptions", &ItemData::descriptions);
}

// Rounds up to whole gems: at 100 coins per gem, a price of 250 gives 2.5 and costs 3.
double ItemData::HardPrice() const { return std::ceil(ItemDatabase::Instance()->SoftToHard() * BasicPrice); }

bool ItemData::GotTag(std::string_view tag) const {
    const int index = ItemDatabase::Instance()->TagIndex(tag);
    // An unknown tag has index -1, which must be ruled out before the shift.
    return index >= 0 && (TagMask >> index & 1) != 0;
}

std::vector<std::string> ItemData::TagList() const {
    const std::vector<std::string>& all = ItemDatabase::Instance()->Tags();
    std::vector<std::string> names;
    for (size_t i = 0; i < all.size(); ++i) {
        if ((TagMask >> i & 1) != 0) names.push_back(all[i]);
    }
    return names;
}

Rarity ItemData::GetRarity() const {
    const std::vector<std::string>& rarities = ItemDatabase::Instance()->RarityTags();
    for (size_t i = 0; i < rarities.size(); ++i) {
        // The first match wins, so an item with several rarity tags gets the most common of them.
        if (GotTag(rarities[i])) return static_cast<int>(i);
    }
    return {};
}

bool ItemData::CanBeProduced(const Player& player) const {
    if (player.Level() < level) return false;
    // These values stand if no listener changes them, so reaching the level is then enough.
    bool canBeUsed = true, isLocked = false;
    OnCanBeProduced.Raise(*this, canBeUsed);
    OnProductionLocked.Raise(*this, isLocked);
    return canBeUsed && !isLocked;
}

double ItemData::WeightGet(const Ref<ItemData>& data, double count) { return WeightAdd(data, 0, count); }

double ItemData::WeightAdd(const Ref<ItemData>& data, double count, double added) {
    if (!data) return 0;
    switch (data->Weight) {
        case WeightMode::Normal:
            return added;
        case WeightMode::SingleSlot:
            // Only the first unit takes the slot: adding 5 to 0 gives 1, adding 5 to 3 gives 0.
            return count <= 0 && added > 0 ? 1 : 0;
        default:
            return 0;
    }
}

double ItemData::WeightRemove(const Ref<ItemData>& data, double count, double removed) {
    if (!data) return 0;
    switch (data->Weight) {
        case WeightMode::Normal:
            return -removed;
        case WeightMode::SingleSlot:
            // The slot is freed only when the last unit goes: removing 3 of 3 gives -1, removing 2
            // of 3 gives 0.
            return count > 0 && removed > 0 && count - removed <= 0 ? -1 : 0;
        default:
            return 0;
    }
}

}  // namespace Tolvar::SDK
