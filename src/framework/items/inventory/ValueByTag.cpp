/*
 * Tests an item's category first and then its tag bits against masks from the item database. The
 * free function combines several such filters.
 */
#include "items/inventory/ValueByTag.h"

#include <algorithm>

#include "items/records/ItemDatabase.h"

namespace Tolvar::SDK {

void ItemFilter::Describe(TypeBuilder<ItemFilter>& type) {
    type.Field("categoryFilter", &ItemFilter::CategoryFilter)
        .Field("tagInclude", &ItemFilter::TagInclude)
        .Field("tagExclude", &ItemFilter::TagExclude)
        .Field("includeUntagged", &ItemFilter::IncludeUntagged);
}

bool ItemFilter::CheckFilter(const ItemData& data) const {
    if (!CategoryFilter.empty() &&
        std::ranges::find(CategoryFilter, data.Category(), &StringHashed::Hash) == CategoryFilter.end()) {
        return false;
    }
    // For an untagged item this flag alone decides; the tag lists aren't consulted.
    if (data.TagMask == 0) return IncludeUntagged;
    const ItemDatabase& database = *ItemDatabase::Instance();
    // An item mask of 0110 passes with an include mask of 0010 and an exclude mask of 1000.
    return (TagInclude.empty() || (data.TagMask & database.TagMask(TagInclude)) != 0) &&
           (data.TagMask & database.TagMask(TagExclude)) == 0;
}

bool CheckFilter(const std::vector<ItemFilter>& filters, const ItemData& data, Match match) {
    const auto takes = [&](const ItemFilter& filter) { return filter.CheckFilter(data); };
    // With no filters, Any gives false and All gives true.
    return match == Match::Any ? std::ranges::any_of(filters, takes) : std::ranges::all_of(filters, takes);
}

}  // namespace Tolvar::SDK
