#pragma once

#include <algorithm>
#include <unordered_map>
#include <vector>

#include "engine/events/Action.h"
#include "engine/objects/OwnerKey.h"
#include "items/records/ItemData.h"

namespace Tolvar::SDK {

/// Computes a per-item value by applying registered modifiers, such as upgrades and effects.
template<class T>
class Recalculator {
public:
    using Modificator = Action<T&>;

    explicit Recalculator(T ItemData::* baseValue) : base(baseValue) {}

    /// Registers a modifier, replacing any with the same key. Modifiers run in order of registration.
    void Register(int itemId, const OwnerKey& key, Modificator modificator) {
        if (key.IsEmpty()) return;
        auto& list = modificators[itemId];
        const auto old = std::ranges::find(list, key, &Entry::key);
        if (old != list.end()) {
            old->modificator = std::move(modificator);
        } else {
            list.push_back({key, std::move(modificator)});
        }
    }
    void Unregister(int itemId, const OwnerKey& key) {
        const auto found = modificators.find(itemId);
        if (found != modificators.end())
            std::erase_if(found->second, [&](const Entry& entry) { return entry.key == key; });
    }

    T GetValue(const Ref<ItemData>& data) const {
        if (!data) return 0;
        T value = (*data).*base;
        const auto found = modificators.find(data->ID());
        if (found == modificators.end()) return value;
        for (const Entry& entry : found->second) entry.modificator(value);
        return value;
    }

private:
    struct Entry {
        OwnerKey key;
        Modificator modificator;
    };

    T ItemData::* base;
    std::unordered_map<int, std::vector<Entry>> modificators;  // by item id
};

}  // namespace Tolvar::SDK
