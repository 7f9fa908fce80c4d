/*
 * Derives a value and an upgrade price from a level, and raises the level by one when Payment
 * accepts the price. The value follows either a straight line or a formula, while the price is
 * summed from entries that are read from the highest level down. Only the level is saved; the
 * other settings come from the described fields.
 */
#include "items/inventory/UpgradeableValue.h"

#include <algorithm>
#include <climits>

#include "core/data/JSONHelper.h"
#include "items/payment/Payment.h"

namespace Tolvar::SDK {

void UpgradeableValue::UpgradeItemsLevel::Describe(TypeBuilder<UpgradeItemsLevel>& type) {
    type.Field("level", &UpgradeItemsLevel::Level)
        .Field("inherited", &UpgradeItemsLevel::Inherited)
        .Field("upgradeItems", &UpgradeItemsLevel::UpgradeItems);
}

void UpgradeableValue::Describe(TypeBuilder<UpgradeableValue>& type) {
    type.Field("maxLevel", &UpgradeableValue::maxLevel)
        .Field("valueBase", &UpgradeableValue::valueBase)
        .Field("valueIncrement", &UpgradeableValue::valueIncrement)
        .Field("valueExpression", &UpgradeableValue::valueExpression)
        .Field("useExpression", &UpgradeableValue::useExpression)
        .Field("paymentTag", &UpgradeableValue::paymentTag)
        .Field("upgradeItems", &UpgradeableValue::upgradeItems);
}

double UpgradeableValue::SizeAtLevel(int atLevel) const {
    const double levels = atLevel;
    // A base of 50 and an increment of 25 give 100 at level 2; the default formula gives 30 + 2 *
    // 10 = 50 there.
    return useExpression ? valueExpression.EvaluateToInt({{"LVL", levels}}) : valueBase + valueIncrement * levels;
}

// The highest entry at or below the level is counted once for each level from its own. Each lower inherited entry is
// counted once for each level up to the next entry.
ItemList UpgradeableValue::UpgradePrice(int atLevel) const {
    ItemList price;
    bool isFirst = true;
    int last = INT_MAX;
    for (auto entry = upgradeItems.rbegin(); entry != upgradeItems.rend(); ++entry) {
        if (atLevel >= entry->Level && (isFirst || entry->Inherited)) {
            // With inherited entries at levels 0 and 3 and a level of 5, the entry at 3 counts 5 -
            // 3 + 1 = 3 times and the entry at 0 counts 2 - 0 + 1 = 3 times. If two entries share
            // a level, the earlier one gets 0 and is skipped.
            const int levels = std::min(last, atLevel) - entry->Level + 1;
            if (levels > 0) {
                isFirst = false;
                for (const ItemLight& item : entry->UpgradeItems) {
                    AddItemsToListWithoutDuplicates(Item(item.data, item.count * levels), price);
                }
            }
        }
        // Set even for entries above the level, where std::min then picks atLevel instead.
        last = entry->Level - 1;
    }
    return price;
}

void UpgradeableValue::TryUpgrade(SceneObject* object, const Action<>& accepted, const Action<>& declined,
                                  bool showBuyDialog) {
    // The level rises before either callback runs, so both listeners and `accepted` read the new
    // value.
    const Action<> raiseLevel(this, [this, accepted] {
        OnUpgrade.Raise(++level);
        if (accepted) accepted();
    });
    Payment::Pay(UpgradePrice(), raiseLevel, declined, paymentTag, {object, showBuyDialog});
}

Shared<JsonObject> UpgradeableValue::Serialize() const {
    return MakeShared<JsonObject>(std::initializer_list<JsonObject::Member>{{"l", level}});
}

void UpgradeableValue::Deserialize(const Shared<JsonObject>& saved) { level = JSONHelper::Get(saved, "l", 0); }

}  // namespace Tolvar::SDK
