/*
 * Turns configured groups of items into a flat weighted list and draws random entries from it.
 * ParseListCached lays the entries end to end on a line from 0 to MaxWeight, each as wide as its
 * weight, and FindAt looks up the entry at a point. A single draw reads the cached list directly,
 * while a caller that draws several takes a copy from ParseList and calls Use after each draw.
 * Entries point back to their groups in SourceList, so changing that vector can invalidate parsed
 * lists.
 */
#include "items/tasks/WeightedItemList.h"

#include <algorithm>

#include "core/runtime/Clocks.h"
#include "engine/chance/Random.h"
#include "items/records/ItemDatabase.h"
#include "items/tasks/TaskData.h"
#include "player/profile/Player.h"

namespace Tolvar::SDK {

namespace {

constexpr int64_t ParseLifetime = 3;  // seconds

// LimitationParsed keeps a pointer to this result, so it has to be a lasting list of the database
// and not a temporary.
const std::vector<Ref<ItemData>>& ItemsWithTags(const std::vector<std::string>& all,
                                                const std::vector<std::string>& none) {
    ItemDatabase& database = *ItemDatabase::Instance();
    return database.GetByTag(database.TagMask(all), database.TagMask(none));
}

bool Covers(const WeightedItemList::LimitationParsed& limit, const WeightedItem& entry) {
    return std::ranges::find(*limit.Items, entry.Item) != limit.Items->end();
}

}  // namespace

void TagItem::Describe(TypeBuilder<TagItem>& type) {
    // Item has to stay the first field, because Kind::Read puts a bare value into the first one.
    type.Field("Item", &TagItem::Item)
        .Field("TagMask", &TagItem::TagMask)
        .Field("TagMaskNegate", &TagItem::TagMaskNegate);
}

std::span<const Field> TagItem::Kind::Parts() const { return Type::Of<TagItem>().Fields(); }

void TagItem::Kind::Read(void* field, const Value& value, FieldContext& context) const {
    // A map gives the parts; any other value is a short form that sets just the item.
    if (value.Map() != nullptr) return Field::ReadAll(Parts(), field, *value.Map(), context);
    const Field& item = Parts().front();
    item.Kind().Read(item.In(field), value, context);
}

Value TagItem::Kind::Write(const void* field, FieldContext& context) const {
    return Field::WriteAll(Parts(), field, context);
}

void TagItem::Kind::Copy(void* to, const void* from, Copier& copier) const {
    Field::CopyAll(Parts(), to, from, copier);
}

void WeightedItems::Describe(TypeBuilder<WeightedItems>& type) {
    type.Field("Weight", &WeightedItems::Weight)
        .Field("MaxCount", &WeightedItems::MaxCount)
        .Field("Arguments", &WeightedItems::Arguments)
        .Field("minLevel", &WeightedItems::minLevel)
        .Field("Size", &WeightedItems::Size)
        .Field("Visibility", &WeightedItems::Visibility)
        .Field("AllowDuplicates", &WeightedItems::AllowDuplicates)
        .Field("Items", &WeightedItems::Items);
}

std::vector<Ref<ItemData>> WeightedItems::GetItems() const {
    std::vector<Ref<ItemData>> items;
    for (const TagItem& line : Items) {
        // A named item wins over the line's tags. An item that matches several lines is listed
        // several times.
        if (line.Item) {
            items.push_back(line.Item);
        } else {
            std::ranges::copy(ItemsWithTags(line.TagMask, line.TagMaskNegate), std::back_inserter(items));
        }
    }
    return items;
}

// Drawing -------------------------------------------------------------------------------------------------------------

void WeightedItemList::Limitation::Describe(TypeBuilder<Limitation>& type) {
    type.Field("MaxCount", &Limitation::MaxCount)
        .Field("TagMask", &Limitation::TagMask)
        .Field("TagMaskNegate", &Limitation::TagMaskNegate);
}

WeightedItemList::LimitationParsed::LimitationParsed(const Limitation& owner)
    : Owner(&owner),
      Items(&ItemsWithTags(owner.TagMask, owner.TagMaskNegate)),
      MaxCount(owner.MaxCount.Evaluate({{"L", static_cast<double>(TaskData::ReferenceLevel())}})) {}

const WeightedItem* WeightedItemList::ParsedList::Find(const Ref<ItemData>& item) const {
    const auto found = std::ranges::find(List, item, &WeightedItem::Item);
    return found != List.end() ? &*found : nullptr;
}

const WeightedItem* WeightedItemList::ParsedList::FindRandom() const {
    return List.empty() ? nullptr : FindAt(MaxWeight * Random::Shared().Unit());
}

const WeightedItem* WeightedItemList::ParsedList::FindAt(double point) const {
    if (List.empty()) return nullptr;
    // For weights 2, 3 and 5 the right ends are 2, 5 and 10, so point 4 finds the second entry and
    // point 5 the third. A point at or beyond the last end gives the last entry.
    const auto found = std::ranges::upper_bound(List, point, {}, &WeightedItem::WeightRight);
    return found != List.end() ? &*found : &List.back();
}

// Recognises `drawn` by its address, so it must be an element of this list and not a copy. The
// reference may no longer be valid after the call.
void WeightedItemList::ParsedList::Use(const WeightedItem& drawn) {
    const WeightedItems& group = *drawn.SourceList;
    for (LimitationParsed& limit : Limitations) {
        if (Covers(limit, drawn)) --limit.MaxCount;
    }
    const auto isUsedUp = [](const LimitationParsed& limit) { return limit.MaxCount <= 0; };
    for (WeightedItem& entry : List) {
        // The count is shared by the group: with 2, drawing one item leaves 1 for each entry of
        // the group, and a second draw from it removes them all.
        if (entry.SourceList == &group) --entry.MaxCount;
        const bool isLimited = std::ranges::any_of(
            Limitations, [&](const LimitationParsed& limit) { return isUsedUp(limit) && Covers(limit, entry); });
        if (isLimited || (&entry == &drawn && !group.AllowDuplicates)) entry.MaxCount = 0;
    }
    std::erase_if(List, [](const WeightedItem& entry) { return entry.MaxCount < 1; });
    // Erased only now, because the loop above still needed these limits to strike out the entries
    // they cover.
    std::erase_if(Limitations, isUsedUp);

    // FindAt needs ranges without gaps. If weights 2, 3 and 5 lose the 3, the ranges become 0 to 2
    // and 2 to 7.
    MaxWeight = 0;
    for (WeightedItem& entry : List) {
        entry.WeightLeft = MaxWeight;
        entry.WeightRight = MaxWeight += entry.Weight;
    }
}

// Parsing -------------------------------------------------------------------------------------------------------------

void WeightedItemList::Describe(TypeBuilder<WeightedItemList>& type) {
    type.Field("CheckItemLevels", &WeightedItemList::CheckItemLevels)
        .Field("SourceList", &WeightedItemList::SourceList)
        .Field("Limitations", &WeightedItemList::Limitations);
}

bool WeightedItemList::CanBeProduced(const ItemData& item) { return item.CanBeProduced(*Player::Current()); }

std::vector<Ref<ItemData>> WeightedItemList::GetItems() const {
    std::vector<Ref<ItemData>> items;
    for (const WeightedItems& group : SourceList) {
        std::ranges::copy_if(group.GetItems(), std::back_inserter(items),
                             [&](const Ref<ItemData>& item) { return !CheckItemLevels || CanBeProduced(*item); });
    }
    return items;
}

// A list parsed at time 100 serves up to 103; time 104 or 99 parses anew, as does a negative
// lastCalculation. The result refers to lastList, which the next parse overwrites.
const WeightedItemList::ParsedList& WeightedItemList::ParseListCached(const Expression& weight,
                                                                      Expression::Args arguments) {
    // Another profile can have an earlier time.
    if (lastCalculation >= 0 && Clocks::time >= lastCalculation && Clocks::time <= lastCalculation + ParseLifetime) {
        return lastList;
    }
    const auto weigh = [&](const ItemData& item, const WeightedItems& group) {
        if (!weight.IsDefined()) return group.Weight;
        return arguments.empty() ? TaskData::CalculateWeight(weight, item, group)
                                 : TaskData::CalculateWeightWithArguments(weight, item, group, arguments);
    };
    ParsedList parsed;
    for (WeightedItems& group : SourceList) {
        if (group.minLevel > TaskData::ReferenceLevel()) continue;
        group.WeightLeft = parsed.MaxWeight;
        for (const Ref<ItemData>& item : group.GetItems()) {
            if (CheckItemLevels && !CanBeProduced(*item)) continue;
            const double itemWeight = weigh(*item, group);
            // Written this way to reject NaN as well, which would spoil the ranges of all later
            // entries.
            if (!(itemWeight > 0)) continue;
            const double left = std::exchange(parsed.MaxWeight, parsed.MaxWeight + itemWeight);
            parsed.List.push_back({{itemWeight, group.MaxCount, left, parsed.MaxWeight}, &group, item});
        }
        group.WeightRight = parsed.MaxWeight;
    }
    for (const Limitation& limit : Limitations) parsed.Limitations.emplace_back(limit);
    lastCalculation = Clocks::time;
    return lastList = std::move(parsed);
}

WeightedItemList::ParsedList WeightedItemList::ParseList(const Expression& weight, Expression::Args arguments) {
    // Use changes the list, so the caller gets a copy and the cached one stays whole. The limits
    // are evaluated again for each copy, while the weights may be up to 3 seconds old.
    ParsedList copy = ParseListCached(weight, arguments);
    for (LimitationParsed& limit : copy.Limitations) limit = LimitationParsed(*limit.Owner);
    return copy;
}

Ref<ItemData> WeightedItemList::FindRandom(const Expression& weight) {
    // Nothing is used up here, so repeated calls can return the same item.
    const WeightedItem* entry = ParseListCached(weight).FindRandom();
    return entry != nullptr ? entry->Item : nullptr;
}

}  // namespace Tolvar::SDK
