#pragma once

#include <string>
#include <vector>

#include "core/extensions/Pairs.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// Chooses items by their folders and tags.
struct ItemFilter {
    static void Describe(TypeBuilder<ItemFilter>& type);

    std::vector<StringHashed> CategoryFilter;  // empty: any
    std::vector<std::string> TagInclude;       // one of them; empty: any tag
    std::vector<std::string> TagExclude;       // none of them
    bool IncludeUntagged = false;

    bool CheckFilter(const ItemData& data) const;
};

enum class Match { Any, All };
bool CheckFilter(const std::vector<ItemFilter>& filters, const ItemData& data, Match match);

/// Values that designers give to groups of items. The first group that an item belongs to counts.
template<class T>
struct ValueByTag {
    struct FilteredValue {
        static void Describe(TypeBuilder<FilteredValue>& type) {
            type.Field("filter", &FilteredValue::filter).Field("value", &FilteredValue::Value);
        }
        ItemFilter filter;
        T Value{};
    };

    static void Describe(TypeBuilder<ValueByTag>& type) { type.Field("values", &ValueByTag::Values); }
    std::vector<FilteredValue> Values;

    T GetByItem(const Ref<ItemData>& data, T otherwise) const {
        if (!data) return otherwise;
        for (const FilteredValue& value : Values) {
            if (value.filter.CheckFilter(*data)) return value.Value;
        }
        return otherwise;
    }
};

using CountByTag = ValueByTag<int>;
using RangeByTag = ValueByTag<IntPair>;

}  // namespace Tolvar::SDK
