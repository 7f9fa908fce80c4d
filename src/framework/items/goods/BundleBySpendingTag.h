#pragma once

#include <cfloat>
#include <climits>

#include "core/extensions/Pairs.h"
#include "items/goods/PlayerValue.h"

namespace Tolvar::SDK {

/// Chooses a bundle by the player's spending and level.
struct BundleBySpendingTag {
    static void Describe(TypeBuilder<BundleBySpendingTag>& type);

    /// All ranges include both ends.
    struct Filter {
        static void Describe(TypeBuilder<Filter>& type);

        std::vector<PlayerValue::SpendingType> SpendingMask;  // no player passes an empty list
        FloatPair maxSinglePurchase{0, FLT_MAX}, totalPurchase{0, FLT_MAX};
        IntPair playerLevel{0, INT_MAX};

        bool CheckFilter(const PlayerValue& profile) const;
    };
    struct FilteredValue {
        static void Describe(TypeBuilder<FilteredValue>& type);

        BundleBySpendingTag::Filter Filter;
        std::string Tag;  // a bundle id
    };

    std::vector<FilteredValue> Values;

    /// Returns the bundle id of the first entry that passes, or an empty string.
    std::string GetByItem(const PlayerValue& profile) const;
};

}  // namespace Tolvar::SDK
