/*
 * Picks a bundle id for a player by testing the entries of Values in order against the player's
 * spending type, largest payment, total payments and level. The first match wins, so narrow
 * filters must stand before broad ones that would also pass.
 */
#include "items/goods/BundleBySpendingTag.h"

#include <algorithm>

#include "player/profile/Player.h"

namespace Tolvar::SDK {

void BundleBySpendingTag::Describe(TypeBuilder<BundleBySpendingTag>& type) {
    type.Field("Values", &BundleBySpendingTag::Values);
}

void BundleBySpendingTag::Filter::Describe(TypeBuilder<Filter>& type) {
    type.Field("SpendingMask", &Filter::SpendingMask)
        .Field("maxSinglePurchase", &Filter::maxSinglePurchase)
        .Field("totalPurchase", &Filter::totalPurchase)
        .Field("playerLevel", &Filter::playerLevel);
}

void BundleBySpendingTag::FilteredValue::Describe(TypeBuilder<FilteredValue>& type) {
    type.Field("Filter", &FilteredValue::Filter).Field("Tag", &FilteredValue::Tag);
}

bool BundleBySpendingTag::Filter::CheckFilter(const PlayerValue& profile) const {
    // All four tests must pass. A filter that lists the player's spending type and leaves the
    // ranges at their defaults accepts any level from 0 up.
    return std::ranges::count(SpendingMask, profile.Spending()) > 0 &&
           maxSinglePurchase.InRange(profile.MaxPayment()) && totalPurchase.InRange(profile.CrudeLTV()) &&
           playerLevel.InRange(profile.GetPlayer()->Level());
}

std::string BundleBySpendingTag::GetByItem(const PlayerValue& profile) const {
    const auto found =
        std::ranges::find_if(Values, [&](const FilteredValue& value) { return value.Filter.CheckFilter(profile); });
    return found != Values.end() ? found->Tag : std::string();
}

}  // namespace Tolvar::SDK
