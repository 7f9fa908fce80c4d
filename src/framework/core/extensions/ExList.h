#pragma once

#include <algorithm>
#include <concepts>
#include <ranges>

#include "core/Core.h"
#include "engine/chance/Random.h"

/// List accessors that return a fallback for missing items, and searches from the end.
namespace Tolvar::SDK::ExList {

template<class List>
using ItemOf = std::ranges::range_value_t<List>;

template<std::ranges::random_access_range List>
bool IsInRange(const List& list, int index) {
    return index >= 0 && index < std::ranges::ssize(list);
}

template<std::ranges::random_access_range List>
ItemOf<List> Get(const List& list, int index, ItemOf<List> fallback = {}) {
    return IsInRange(list, index) ? ItemOf<List>(std::ranges::begin(list)[index]) : std::move(fallback);
}

/// Returns the item at `index` clamped to the valid range, or `fallback` if the list is empty.
template<std::ranges::random_access_range List>
ItemOf<List> GetClamped(const List& list, int index, ItemOf<List> fallback = {}) {
    return Get(list, std::max(0, std::min(index, static_cast<int>(std::ranges::ssize(list)) - 1)), std::move(fallback));
}

template<std::ranges::random_access_range List>
ItemOf<List> First(const List& list, ItemOf<List> fallback = {}) {
    return Get(list, 0, std::move(fallback));
}

/// Returns the smallest item according to `goesBefore`.
template<std::ranges::random_access_range List, class GoesBefore>
    requires std::predicate<GoesBefore&, const ItemOf<List>&, const ItemOf<List>&>
ItemOf<List> First(const List& list, GoesBefore goesBefore, ItemOf<List> fallback = {}) {
    const auto first = std::ranges::min_element(list, goesBefore);
    return first != std::ranges::end(list) ? *first : std::move(fallback);
}

template<std::ranges::random_access_range List>
ItemOf<List> Last(const List& list, ItemOf<List> fallback = {}) {
    return Get(list, static_cast<int>(std::ranges::ssize(list)) - 1, std::move(fallback));
}

template<std::ranges::random_access_range List>
ItemOf<List> GetRandom(const List& list, ItemOf<List> fallback = {}) {
    return std::ranges::empty(list) ? std::move(fallback) : ItemOf<List>(Random::Shared().Pick(list));
}

/// Returns the index of the last item that equals `wanted`, or satisfies it if it is a predicate; -1 if there is none.
template<std::ranges::random_access_range List, class Wanted>
int IndexOf(const List& list, const Wanted& wanted) {
    int index = static_cast<int>(std::ranges::ssize(list)) - 1;
    for (; index >= 0; --index) {
        const auto& item = std::ranges::begin(list)[index];
        if constexpr (std::predicate<const Wanted&, decltype(item)>) {
            if (wanted(item)) break;
        } else {
            if (item == wanted) break;
        }
    }
    return index;
}

template<std::ranges::random_access_range List, class Wanted>
bool Contains(const List& list, const Wanted& wanted) {
    return IndexOf(list, wanted) >= 0;
}

/// Returns whether the list contains any of `values`.
template<std::ranges::random_access_range List, std::ranges::input_range Values>
    requires std::same_as<ItemOf<List>, ItemOf<Values>>
bool Contains(const List& list, const Values& values) {
    return std::ranges::find_first_of(list, values) != std::ranges::end(list);
}

/// Appends the value unless it is there already.
template<class List>
void AddOnce(List& list, ItemOf<List> value) {
    if (!Contains(list, value)) list.push_back(std::move(value));
}

}  // namespace Tolvar::SDK::ExList
