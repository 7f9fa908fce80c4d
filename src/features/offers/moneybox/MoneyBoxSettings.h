#pragma once

#include <string>
#include <vector>

#include "core/data/Expression.h"
#include "items/goods/BundleBySpendingTag.h"
#include "items/stacks/ItemLight.h"

namespace Tolvar::SDK {

/// Items that are paid with the savings once those have reached `stageCount`.
struct MoneyBoxReward {
    static void Describe(TypeBuilder<MoneyBoxReward>& type);

    double stageCount = 0;
    std::vector<ItemLight> items;
};

/// How much the completed tasks of one generator, or of one category of generators, add to the money box.
struct MoneyBoxTask {
    static void Describe(TypeBuilder<MoneyBoxTask>& type);

    int taskId = -1;
    StringHashed taskCategory;
    /// "TC" and "TP" are the count and the price of the requested items, "RC" and "RP" those of the rewards. "L" is the
    /// player's level, and "R" a random number from 0 to 1.
    Expression currencyExpression = "10 + TP / 5";
};

/// One variant of the money box.
class MoneyBoxSettings final : public Counted {
public:
    static void Describe(TypeBuilder<MoneyBoxSettings>& type);

    bool useName = false;
    std::string name;
    std::string bundle;  // the id of the bundle that buys the box out
    BundleBySpendingTag::Filter spendingFilter;
    bool oneTimeShow = false;
    int itemId = -1;  // the currency
    double initCount = 0, minCount = 0, maxCount = 0;
    double fillMultiplier = 1;
    bool refillByItemUpdate = true;                   // whether gains of the currency fill the box
    bool refillByAdd = true, refillByRemove = false;  // accepted in content, without effect
    std::vector<MoneyBoxReward> rewards;

    /// Returns the name that identifies the variant in saves.
    const std::string& Name() const;
    /// Returns whether the variant suits the current player's spending and level.
    bool IsApplicable() const { return spendingFilter.CheckFilter(*PlayerValue::Current()); }
};

}  // namespace Tolvar::SDK
