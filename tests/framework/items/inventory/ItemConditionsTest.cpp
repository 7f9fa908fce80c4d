/*
 * Checks the two conditions that count an item coming in or going out, and that both continue from
 * a save. Each case runs one condition through gains and losses of coins, then gives its saved
 * state to a second, new one.
 */
#include "items/inventory/ItemConditions.h"

#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

TEST(ItemConditions, CountChangesInOneDirectionAndResumeFromASave) {
    struct Case {
        // A function rather than an object, since each case needs two separate conditions.
        Shared<ConditionItemCount> (*make)();
        const char *fields, *saved;
        std::vector<double> changes;
    };
    for (const Case& c : {Case{[]() -> Shared<ConditionItemCount> { return MakeShared<ConditionCollectItem>(); },
                               R"({"collectingItem": "items#coin 10"})",
                               R"({"cc":10})",
                               {4, -3, 6}},
                          Case{[]() -> Shared<ConditionItemCount> { return MakeShared<ConditionSpendItem>(); },
                               R"({"spendingItem": "items#coin 5"})",
                               R"({"lostCount":6})",
                               {-2, 10, -4}}}) {
        SCOPED_TRACE(c.fields);
        // Enough coins to spend from. The 50 already held do not count as collected.
        TestInventory test(R"(["items#coin 50"])");
        const Shared<ConditionItemCount> condition = c.make(), restored = c.make();
        test.Fill(*condition, c.fields);
        condition->Init();
        // Another item must not move the count.
        test.Add("gem", 99);
        for (const double change : c.changes) {
            EXPECT_FALSE(condition->IsTrue());
            change > 0 ? test.Add("coin", change) : test.Items().RemoveItem(test.ID("coin"), -change);
        }
        EXPECT_TRUE(condition->IsTrue());
        EXPECT_EQ(Json::Write(condition->Serialize()), c.saved);

        // The save holds only the count, so the target is filled in again. The state is restored
        // before Init.
        test.Fill(*restored, c.fields);
        restored->Deserialize(condition->Serialize());
        restored->Init();
        EXPECT_TRUE(restored->IsTrue());
    }
}

}  // namespace
}  // namespace Tolvar::SDK
