/*
 * Registers the fields of the room settings, database and room record with the type builder, and
 * answers questions about one room's design. The look-ups scan the record's own lists in order and
 * change nothing. What they hand out by pointer or reference points into the record, so it must
 * not outlive the record or a change to those lists. An unknown item gives null, an empty list or
 * the default variant, except in GetVariants, which throws.
 */
#include "interior/rooms/RoomDatabase.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/drawing/Sprite.h"

namespace Tolvar::SDK {

void RoomCategorySettings::Describe(TypeBuilder<RoomCategorySettings>& type) {
    type.Base<DatabaseSettings>()
        .Field("effects", &RoomCategorySettings::effects)
        .Field("useScrollerMode", &RoomCategorySettings::useScrollerMode)
        .Field("freeChoisesEffectData", &RoomCategorySettings::freeChoisesEffectData);
}

void RoomDatabase::Describe(TypeBuilder<RoomDatabase>& type) {
    type.Base<Database>().Field("enableDeliverables", &RoomDatabase::enableDeliverables);
}

void RoomData::Describe(TypeBuilder<RoomData>& type) {
    // Some registered names differ from their members in case, such as "slots" for Slots, so don't
    // derive one from the other.
    type.Base<DatabaseEntry>()
        .Field("LockedIcon", &RoomData::LockedIcon)
        .Field("FinishIcon", &RoomData::FinishIcon)
        .Field("Description", &RoomData::Description)
        .Field("atlasReference", &RoomData::atlasReference)
        .Field("atlasReferences", &RoomData::AtlasReferences)
        .Field("atlases", &RoomData::Atlases)
        .Field("jsonPath", &RoomData::jsonPath)
        .Field("importOffset", &RoomData::importOffset)
        .Field("defaultUnlock", &RoomData::DefaultUnlock)
        .Field("is3DRoom", &RoomData::Is3DRoom)
        .Field("slots", &RoomData::Slots)
        .Field("items", &RoomData::Items)
        .Field("defaultVariant", &RoomData::defaultVariant)
        .Field("itemGroups", &RoomData::itemGroups)
        .Field("stepChoice", &RoomData::stepChoice)
        .Field("stages", &RoomData::stages)
        .Field("rewards", &RoomData::rewards);
}

const std::vector<ItemVariant>& RoomData::GetVariants(std::string_view item) const {
    const RoomItem* found = GetItem(item);
    // The result is a reference, so there is no null to return for an unknown item.
    if (found == nullptr) throw std::invalid_argument(fmt::format("Room {} has no item {}", Name(), item));
    return found->variants;
}

const ItemVariant* RoomData::GetItemVariant(std::string_view item, std::string_view variant) const {
    const RoomItem* found = GetItem(item);
    // An empty variant gives null before the search, so it can't match a record whose name is
    // empty.
    return found != nullptr && !variant.empty() ? FindRoomRecord(found->variants, variant) : nullptr;
}

const std::string& RoomData::GetMinorUpgrade(std::string_view item) const {
    if (const RoomItem* found = GetItem(item)) {
        for (const ItemVariant& variant : found->variants) {
            // With the default "v0" and the variants v0, v1, v2, this returns "v1".
            if (variant.name != defaultVariant) return variant.name;
        }
    }
    return defaultVariant;
}

const RoomStage* RoomData::GetStage(std::string_view item) const {
    // Goes backwards so that the last group listing the item wins. If that group has no stage, the
    // result is null and earlier groups aren't tried.
    for (auto group = itemGroups.rbegin(); group != itemGroups.rend(); ++group) {
        if (std::ranges::count(group->itemList, item) > 0) return FindRoomRecord(stages, group->name);
    }
    return nullptr;
}

std::vector<std::string> RoomData::GetFullPartList(std::string_view item) const {
    std::vector<std::string> parts;
    for (const RoomSlot& slot : Slots) {
        if (slot.item == item) parts.push_back(slot.part);
    }
    return parts;
}

const ItemList* RoomData::GetReward(int stepCount) const {
    // Needs an exact match: with rewards at 3 and 6, a count of 4 gives null. An int argument
    // selects this overload, a float the one by fraction.
    const auto found = std::ranges::find(rewards, stepCount, &RoomReward::stepCount);
    return found != rewards.end() ? &found->items : nullptr;
}

const ItemList* RoomData::GetReward(float stepValue) const {
    const ItemList* nearest = nullptr;
    // Starts as the limit and then holds the best distance so far, so one test serves both. With
    // 20 stages, rewards at 5 and 10 and a value of 0.45, the fractions are 0.25 and 0.5: the
    // first is 0.2 away and skipped, the second 0.05 away and taken.
    double distance = 0.1;
    for (const RoomReward& reward : rewards) {
        // Without the casts, integer division would turn each fraction below one into 0.
        const float fraction = static_cast<float>(reward.stepCount) / static_cast<float>(stages.size());
        // On equal distances the earlier reward stays.
        if (std::abs(fraction - stepValue) >= distance) continue;
        distance = std::abs(fraction - stepValue);
        nearest = &reward.items;
    }
    return nearest;
}

ItemList RoomData::GetRemainingReward(int stepCount, bool skipDuplicates) const {
    ItemList remaining;
    for (const RoomReward& reward : rewards) {
        // A reward at exactly `stepCount` is left out: with rewards at 3, 6 and 9, a count of 6
        // leaves only the last.
        if (reward.stepCount <= stepCount) continue;
        if (skipDuplicates) {
            AddItemsToListWithoutDuplicates(reward.items, remaining);
        } else {
            remaining.insert(remaining.end(), reward.items.begin(), reward.items.end());
        }
    }
    return remaining;
}

}  // namespace Tolvar::SDK
