#pragma once

#include <algorithm>
#include <vector>

#include "core/Core.h"
#include "engine/chance/Random.h"
#include "engine/types/Type.h"

namespace Tolvar::SDK {

template<class T>
struct WeightedItem {
    T value{};
    float weight = 1;

    static void Describe(TypeBuilder<WeightedItem>& type) {
        type.Field("value", &WeightedItem::value).Field("weight", &WeightedItem::weight);
    }
};

/// A list for weighted random choice. Items with weight 0 are never chosen.
template<class T>
struct WeightedList : std::vector<WeightedItem<T>> {
    using std::vector<WeightedItem<T>>::vector;

    T GetRandom(T fallback = {}) const {
        const int index = GetRandomIndex();
        return index >= 0 ? (*this)[static_cast<size_t>(index)].value : std::move(fallback);
    }
    /// Returns a random index, or -1 if nothing can be chosen.
    int GetRandomIndex() const { return GetRandomIndexAt(Random::Shared().Unit()); }
    /// Returns the index at the fraction `share` of the total weight. On a boundary the later item wins.
    int GetRandomIndexAt(float share) const {
        float total = 0;
        for (const auto& item : *this) total += std::max(item.weight, 0.0f);
        const float wanted = total * share;
        float passed = 0;
        int index = -1;  // ends on the last item with a weight if `share` is 1
        for (int i = 0; i < std::ssize(*this); ++i) {
            const float weight = (*this)[static_cast<size_t>(i)].weight;
            if (!(weight > 0)) continue;
            index = i;
            passed += weight;
            if (wanted < passed) break;
        }
        return index;
    }
};

}  // namespace Tolvar::SDK
