/*
 * Checks the regenerators that add items up to a target count, either a period after the last
 * batch or at a fixed time of day. Start fills in the controllers and then loads an empty save,
 * and Pass moves the clock and runs a few steps in which the batches can arrive. The tests compare
 * the held count with the wait that GetDataForItem reports.
 */
#include "items/regeneration/ItemRegenerators.h"

#include "items/TestInventory.h"

namespace Tolvar::SDK {
namespace {

class ItemRegeneratorsTest : public testing::Test {
protected:
    ItemRegenerators& Start(const char* controllers) {
        test.Fill(*ItemRegenerators::Current(), fmt::format(R"({{"regenerators": [{}]}})", controllers));
        // Loading comes after Fill, so that the new controllers start with nothing saved.
        test.Load({});
        return *ItemRegenerators::Current();
    }
    void Pass(int seconds) {
        test.PassTime(seconds);
        test.Step(3, 0.1);
    }

    static constexpr const char* Candy =
        R"({"type": "Tolvar.SDK.Items.TimeoutUpkeep", "id": "c", "item": "items#candy", "targetCount": 5, "timeUpkeep": 600})";

    TestInventory test;
};

TEST_F(ItemRegeneratorsTest, AddsABatchEachPeriod) {
    const ItemRegenerators& regenerators = Start(Candy);
    EXPECT_EQ(test.Count("candy"), 0);
    EXPECT_EQ(regenerators.GetDataForItem(test.Record("candy")).SecondsTill, 600);
    EXPECT_FALSE(regenerators.GetDataForItem(test.Record("gem")).IsActive);
    Pass(600);
    EXPECT_EQ(test.Count("candy"), 1);
    Pass(700);
    EXPECT_EQ(test.Count("candy"), 2);
    // The second batch was due at 1200 and it is now 1300, so the third, due at 1800, is 500
    // seconds away.
    EXPECT_EQ(regenerators.GetDataForItem(test.Record("candy")).SecondsTill, 500) << "counted from when it was due";
    test.Add("candy", 3);
    // 2 + 3 reaches the target of 5, which stops the timer. The 5000 seconds that follow earn
    // nothing, not even later.
    EXPECT_FALSE(regenerators.GetDataForItem(test.Record("candy")).IsActive);
    Pass(5000);
    EXPECT_EQ(test.Count("candy"), 5);
    test.Items().RemoveItem(test.ID("candy"), 1);
    EXPECT_EQ(regenerators.GetDataForItem(test.Record("candy")).SecondsTill, 600) << "a new period begins";
    Pass(-5000);
    test.Items().RemoveItem(test.ID("candy"), 1);
    // Keeping the old due time would mean a wait of about 5600 seconds, so a full period starts
    // instead.
    EXPECT_EQ(regenerators.GetDataForItem(test.Record("candy")).SecondsTill, 600) << "the clock was set back";
}

TEST_F(ItemRegeneratorsTest, CatchesUpAfterAnAbsence) {
    for (const auto& [held, after, wait] : {std::tuple{2, 5, 0}, {0, 3, 100}}) {
        SCOPED_TRACE(held);
        Start(Candy);
        test.Add("candy", held);
        const ProfileDictionary saved = test.Save();
        // 2300 seconds hold three whole periods and 500 seconds of a fourth. From 0 that gives 3
        // candies and a wait of 100; from 2 it reaches the target, and no timer runs.
        test.PassTime(600 + 1700);
        test.Step();
        test.Load(saved);
        EXPECT_EQ(test.Count("candy"), after);
        const RegeneratedItemData data = ItemRegenerators::Current()->GetDataForItem(test.Record("candy"));
        EXPECT_EQ(data.IsActive ? data.SecondsTill : 0, wait);
    }
}

TEST_F(ItemRegeneratorsTest, OrOnceADay) {
    constexpr int Hour = 3600;
    test.SetTime(100 * 24 * Hour + 15 * Hour);
    test.Step();
    const ItemRegenerators& regenerators = Start(
        R"({"type": "Tolvar.SDK.Items.TimerUpkeep", "id": "c", "item": "items#candy", "targetCount": 5, "timeUpkeep": 28800})");
    EXPECT_EQ(test.Count("candy"), 1) << "8 o'clock is over";
    const auto hoursTill = [&] { return regenerators.GetDataForItem(test.Record("candy")).SecondsTill / Hour; };
    EXPECT_EQ(hoursTill(), 17);
    // The clock is set back as at the end of summer time. The next batch comes an hour early, and then it is 8 again.
    Pass(-Hour);
    Pass(17 * Hour);
    EXPECT_EQ(test.Count("candy"), 2);
    // It is 7 o'clock now. The batch for this day has been given, so the next is due at 8
    // tomorrow, in 25 hours.
    EXPECT_EQ(hoursTill(), 25);
}

TEST_F(ItemRegeneratorsTest, FormulasThatGiveNothingEnd) {
    Start(
        R"({"type": "Tolvar.SDK.Items.TimeoutUpkeep", "id": "c", "item": "items#candy", "targetCount": 5, "itemCount": 0},
             {"type": "Tolvar.SDK.Items.TimeoutUpkeep", "id": "w", "item": "items#wood", "targetCount": 5, "itemCount": 2})");
    // Batches of 0 would never reach the target, so the filling has to end without it. Batches of
    // 2 stop at 5, not at 6.
    EXPECT_EQ(test.Count("candy"), 0);
    EXPECT_EQ(test.Count("wood"), 5) << "without a period all come at once";
}

}  // namespace
}  // namespace Tolvar::SDK
