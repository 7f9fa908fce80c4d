#pragma once

#include <algorithm>
#include <concepts>
#include <functional>
#include <ranges>
#include <string>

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

/// Appends the value unless it is none.
template<class List>
void AddNotNull(List& list, ItemOf<List> value) {
    if (value) list.push_back(std::move(value));
}

/// Returns the first item that satisfies `matches`, or `fallback`.
template<std::ranges::random_access_range List, class Matches>
ItemOf<List> Find(const List& list, Matches matches, ItemOf<List> fallback = {}) {
    const auto found = std::ranges::find_if(list, matches);
    return found != std::ranges::end(list) ? *found : std::move(fallback);
}

/// Returns the item after the first occurrence of `current`; the first item if that is the last one or is missing.
template<std::ranges::random_access_range List>
ItemOf<List> GetNext(const List& list, const ItemOf<List>& current) {
    return Get(list, static_cast<int>(std::ranges::find(list, current) - std::ranges::begin(list)) + 1, First(list));
}

/// Returns the item before the first occurrence of `current`; the last item if that is the first one or is missing.
template<std::ranges::random_access_range List>
ItemOf<List> GetPrev(const List& list, const ItemOf<List>& current) {
    return Get(list, static_cast<int>(std::ranges::find(list, current) - std::ranges::begin(list)) - 1, Last(list));
}

/// Returns the item at `index`, appending `value` first if `index` is the size. Other indices throw.
template<class List>
ItemOf<List>& GetOrInsert(List& list, int index, ItemOf<List> value = {}) {
    if (index == std::ranges::ssize(list)) list.push_back(std::move(value));
    return list.at(static_cast<size_t>(index));
}

/// Overwrites the item at `index`, or appends if `index` is the size. Other indices throw.
template<class List>
void Set(List& list, int index, const ItemOf<List>& value) {
    GetOrInsert(list, index, value) = value;
}

/// Overwrites the first occurrence of `old`, if there is one.
template<class List>
void Replace(List& list, const ItemOf<List>& old, ItemOf<List> value) {
    if (const auto found = std::ranges::find(list, old); found != list.end()) *found = std::move(value);
}

/// Swaps the first occurrences of two values if both are there.
template<class List>
void Exchange(List& list, const ItemOf<List>& first, const ItemOf<List>& second) {
    const auto a = std::ranges::find(list, first), b = std::ranges::find(list, second);
    if (a != list.end() && b != list.end()) std::iter_swap(a, b);
}

/// Swaps the items at two indices. A negative index does nothing; one past the end throws.
template<class List>
void ExchangeAt(List& list, int first, int second) {
    if (first >= 0 && second >= 0) std::swap(list.at(static_cast<size_t>(first)), list.at(static_cast<size_t>(second)));
}

/// Returns a copy of the list without the last occurrence of `value`.
template<class List>
[[nodiscard]] List Remove(List list, const ItemOf<List>& value) {
    if (const int index = IndexOf(list, value); index >= 0) list.erase(list.begin() + index);
    return list;
}

/// Returns the text of each item followed by `delimiter`. An empty list gives "[empty]" unless `hideEmpty` is set.
template<std::ranges::input_range List, class ToText = std::identity>
std::string JoinSafe(const List& list, std::string_view delimiter, bool hideEmpty = false, ToText toText = {}) {
    std::string text = std::ranges::empty(list) && !hideEmpty ? "[empty]" : "";
    for (const auto& item : list) text.append(toText(item)).append(delimiter);
    return text;
}

/// A grid is a list of rows.
template<class Grid>
concept IsGrid = std::ranges::random_access_range<ItemOf<Grid>> && !std::same_as<ItemOf<Grid>, std::string>;

template<IsGrid Grid>
bool IsInRange(const Grid& grid, int row, int column) {
    return IsInRange(grid, row) && IsInRange(std::ranges::begin(grid)[row], column);
}

template<IsGrid Grid>
ItemOf<ItemOf<Grid>> Get(const Grid& grid, int row, int column, ItemOf<ItemOf<Grid>> fallback) {
    return IsInRange(grid, row) ? Get(std::ranges::begin(grid)[row], column, std::move(fallback)) : fallback;
}

}  // namespace Tolvar::SDK::ExList
