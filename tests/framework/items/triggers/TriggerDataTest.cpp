/*
 * Checks that triggers give their items, count their activations in the save under "tr", and start
 * or end timed effects. The triggers come from the TestGoods database and act on its player.
 */
#include "items/triggers/TriggerData.h"

#include "items/goods/TestGoods.h"
#include "items/triggers/PlayerTriggers.h"

namespace Tolvar::SDK {
namespace {

TEST(TriggerData, CountsOnlyTriggersThatAreNotSilent) {
    TestGoods test;
    for (const char* name : {"gems", "wood"}) {
        const TriggerCallRecord call{&test.Trigger(name), 5};
        call.Fire(3);
        call.Fire();
    }
    // The record's 5 is multiplied by the number fired: 5 * 3 + 5 * 1 = 20.
    EXPECT_EQ(test.Count("gem"), 20);
    EXPECT_EQ(test.Count("wood"), 120);  // more than the barn holds
    test.Trigger("wood").Off();
    test.Trigger("idle").Off();
    // Off counts as an activation too, so wood has 2 + 1 = 3.
    EXPECT_EQ(test.Save().at("tr"), R"({"12":3})");
    EXPECT_EQ(Names(test.Trigger("wood").GetItems(1)), "wood x301");
}

TEST(TriggerData, SkipsSavedCountsOfUnknownTriggers) {
    TestGoods test;
    ProfileDictionary saved = test.Save();
    saved["tr"] = R"({"x": 1, "77": 2, "12": 4, "1": 9})";
    test.Load(saved);
    EXPECT_EQ(test.Trigger("wood").Activations(), 4u);
    EXPECT_EQ(test.Trigger("gems").Activations(), 0u);
    // The keys x and 77 match no trigger and are dropped without harming the others.
    EXPECT_EQ(test.Save().at("tr"), R"({"1":9,"12":4})");
    EXPECT_ANY_THROW(TriggerDatabase::FireTrigger("nothing", 1, 0));
}

TEST(TriggerData, SyncStartsAnEffectOnlyForAFutureEndAndOffEndsIt) {
    TestGoods test;
    const TriggerData& trigger = test.Trigger("haste");
    trigger.Sync(Deadline::In(-1), 1);
    EXPECT_FALSE(test.Haste().IsActive());
    trigger.Sync(Deadline::In(100), 1);
    trigger.Sync(Deadline::In(200), 1);
    // A second Sync replaces the end; the times do not add up to 300.
    EXPECT_EQ(test.Haste().SecondsTill(), 200);
    trigger.Off();
    test.Wait(2);
    EXPECT_FALSE(test.Haste().IsActive());
}

}  // namespace
}  // namespace Tolvar::SDK
