#pragma once

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "core/Core.h"
#include "core/extensions/ExList.h"
#include "engine/chance/Random.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

template<class T>
struct WeightedValue {
    T value{};
    float weight = 1;

    static void Describe(TypeBuilder<WeightedValue>& type) {
        type.Field("value", &WeightedValue::value).Field("weight", &WeightedValue::weight);
    }
};

/// A list for weighted random choice. Items with weight 0 are never chosen.
template<class T>
class WeightedList {
public:
    using value_type = WeightedValue<T>;

    WeightedList() = default;
    WeightedList(std::initializer_list<value_type> initial) : items(initial) {}

    // The items are read-only, because the running totals depend on their weights.
    size_t size() const { return items.size(); }
    bool empty() const { return items.empty(); }
    auto begin() const { return items.begin(); }
    auto end() const { return items.end(); }
    const value_type& operator[](size_t index) const { return items.at(index); }
    void SetValue(int index, T value) { items.at(static_cast<size_t>(index)).value = std::move(value); }

    void Add(T value, float weight = 1) { Change().push_back({std::move(value), weight}); }
    void Insert(int index, T value) {
        if (index < 0 || index > std::ssize(items)) throw std::out_of_range("WeightedList::Insert");
        Change().insert(items.begin() + index, {std::move(value), 1});
    }
    void RemoveAt(int index) {
        if (!ExList::IsInRange(items, index)) throw std::out_of_range("WeightedList::RemoveAt");
        Change().erase(items.begin() + index);
    }
    /// Removes the last item with this value. Returns false if there is none.
    bool Remove(const T& value) {
        const int index = IndexOf(value);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }
    void Clear() { Change().clear(); }
    /// Returns the index of the last item with this value, or -1.
    int IndexOf(const T& value) const {
        return ExList::IndexOf(items, [&](const value_type& item) { return item.value == value; });
    }
    bool Contains(const T& value) const { return IndexOf(value) >= 0; }

    T GetRandom(T fallback = {}) const {
        const int index = GetRandomIndex();
        return index >= 0 ? (*this)[static_cast<size_t>(index)].value : std::move(fallback);
    }
    /// Returns a random index, or -1 if nothing can be chosen.
    int GetRandomIndex() const { return GetRandomIndexAt(Random::Shared().Unit()); }
    /// Returns the index at the fraction `share` of the total weight. On a boundary the later item wins.
    int GetRandomIndexAt(float share) const {
        if (totals.empty()) {
            float total = 0;
            for (const value_type& item : items) totals.push_back(total += item.weight > 0 ? item.weight : 0);
        }
        if (totals.empty() || totals.back() <= 0) return -1;
        const float wanted = totals.back() * std::max(share, 0.0f);
        // The very end belongs to the last item that has a weight.
        const auto found = wanted < totals.back() ? std::ranges::upper_bound(totals, wanted)
                                                  : std::ranges::lower_bound(totals, totals.back());
        return static_cast<int>(found - totals.begin());
    }

    // Data files fill the list through these two.
    const value_type* data() const { return items.data(); }
    void resize(size_t count) { Change().resize(count); }

private:
    std::vector<value_type>& Change() {
        totals.clear();
        return items;
    }

    std::vector<value_type> items;
    mutable std::vector<float> totals;  // the sum of the weights up to each item, built by the first draw
};

}  // namespace Tolvar::SDK
