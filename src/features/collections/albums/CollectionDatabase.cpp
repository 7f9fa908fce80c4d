/*
 * Registers the collection records and their folder settings with the type system, finds records,
 * and sorts them or a player's progress objects into category groups. The record queries start
 * from GetAllCollections, so a missing database reaches them as an empty list and not as an error.
 * The grouping of progress objects works on the list that the caller passes and doesn't touch the
 * database.
 */
#include "collections/albums/CollectionDatabase.h"

#include <algorithm>

#include "collections/albums/ItemCollections.h"
#include "engine/text/Utf8.h"

namespace Tolvar::SDK {

namespace {

// Searches the groups found so far for each member, so a group's place is fixed by the first
// member of its category. Categories 7, 0, 7 give a group 7 with the first and third member, then
// a group 0 with the second. Members are dereferenced and must not be null.
template<class T, class F>
std::vector<CollectionDatabase::Group<T>> GroupByCategory(const std::vector<T>& all, F categoryOf) {
    std::vector<CollectionDatabase::Group<T>> groups;
    for (const T& member : all) {
        const int category = categoryOf(*member);
        auto group = std::ranges::find(groups, category, &CollectionDatabase::Group<T>::category);
        // The iterator is taken from insert because growing the vector invalidates the old ones.
        if (group == groups.end()) group = groups.insert(groups.end(), {category, {}});
        group->members.push_back(member);
    }
    return groups;
}

}  // namespace

void CollectionSettings::Describe(TypeBuilder<CollectionSettings>& type) {
    type.Name("Tolvar.SDK.Collections.CollectionSettings")
        .Base<DatabaseSettings>()
        .Field("categoryLocaleName", &CollectionSettings::categoryLocaleName);
}

void CollectionData::Describe(TypeBuilder<CollectionData>& type) {
    type.Name("Tolvar.SDK.Collections.CollectionData")
        .Base<DatabaseEntry>()
        .Field("isInfinite", &CollectionData::isInfinite)
        .Field("maxCount", &CollectionData::maxCount)
        .Field("itemsGoal", &CollectionData::itemsGoal)
        .Field("removeItemsAtComplete", &CollectionData::removeItemsAtComplete)
        .Field("itemsRewards", &CollectionData::itemsRewards)
        .Field("rewardCanBeDoubled", &CollectionData::rewardCanBeDoubled);
}

void CollectionDatabase::Describe(TypeBuilder<CollectionDatabase>& type) {
    type.Name("Tolvar.SDK.Collections.CollectionDatabase").Base<Database>();
}

std::vector<Ref<CollectionData>> CollectionDatabase::GetAllCollections() {
    return Instance() ? Instance()->Entries() : std::vector<Ref<CollectionData>>();
}

// If two names differ only in case, the first in file order wins.
Ref<CollectionData> CollectionDatabase::GetCollectionByName(std::string_view name) {
    const std::string wanted = Utf8::ToLower(name);
    for (const Ref<CollectionData>& record : GetAllCollections()) {
        if (Utf8::ToLower(record->Name()) == wanted) return record;
    }
    return nullptr;
}

std::vector<CollectionDatabase::Group<Ref<CollectionData>>> CollectionDatabase::GetGroupedCollectionsData() {
    return GroupByCategory(GetAllCollections(), [](const CollectionData& record) { return record.CategoryId(); });
}

std::vector<CollectionDatabase::Group<Shared<ItemCollections>>> CollectionDatabase::GetGroupedCollections(
    const std::vector<Shared<ItemCollections>>& collections) {
    return GroupByCategory(collections, [](const ItemCollections& progress) { return progress.Data().CategoryId(); });
}

}  // namespace Tolvar::SDK
