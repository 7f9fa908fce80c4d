#pragma once

#include <string>
#include <vector>

#include "core/extensions/Pairs.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// Selects items by category and tags.
struct ItemFilter {
    static void Describe(TypeBuilder<ItemFilter>& type);

    std::vector<StringHashed> CategoryFilter;  // empty matches any category
    std::vector<std::string> TagInclude;       // needs one of these; empty matches any tag
    std::vector<std::string> TagExclude;       // must have none of these
    bool IncludeUntagged = false;

    bool CheckFilter(const ItemData& data) const;
};

enum class Match { Any, All };
bool CheckFilter(const std::vector<ItemFilter>& filters, const ItemData& data, Match match);

/// Maps groups of items to values. The first filter that matches an item decides its value.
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
