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

/// Values of which one is drawn, those of more weight more often. One without weight is never drawn.
template<class T>
struct WeightedList : std::vector<WeightedItem<T>> {
    using std::vector<WeightedItem<T>>::vector;

    T GetRandom(T fallback = {}) const {
        const int index = GetRandomIndex();
        return index >= 0 ? (*this)[static_cast<size_t>(index)].value : std::move(fallback);
    }
    /// -1 when there is nothing to draw.
    int GetRandomIndex() const { return GetRandomIndexAt(Random::Shared().Unit()); }
    /// The item at a share of the total weight, from 0 to 1. On a border it is the later one.
    int GetRandomIndexAt(float share) const {
        float total = 0;
        for (const auto& item : *this) total += std::max(item.weight, 0.0f);
        const float wanted = total * share;
        float passed = 0;
        int index = -1;  // at the very end it stays on the last one that can be drawn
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
