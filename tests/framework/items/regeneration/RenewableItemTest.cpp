/*
 * Checks an item that comes back one by one, a cooldown apart, until it reaches a maximum computed
 * from the level. TestRenewable sets up candy with these rules, and CountAfter moves the clock,
 * runs the steps and returns the count.
 */
#include "items/regeneration/RenewableItem.h"

#include "items/regeneration/TestRenewable.h"

namespace Tolvar::SDK {
namespace {

TEST(RenewableItem, ComesBackUpToAMaximumThatFollowsTheLevel) {
    TestRenewable test;
    EXPECT_EQ(test.CountAfter(299), 2);
    EXPECT_EQ(test.CountAfter(1), 3);
    EXPECT_EQ(test.CountAfter(1000), 3);
    EXPECT_FALSE(test.Candy().IsTimerActive());
    test.Get().SetLevel(3);
    // The maximum is now 3 + 2 = 5 and 3 are held, so the stock is full after two periods of 300
    // seconds.
    EXPECT_EQ(PushNotifications::GetNotifications.Last({}).at(0).TimeLeft, 600);
    EXPECT_EQ(test.CountAfter(300), 4);
    EXPECT_EQ(test.CountAfter(10'000), 5) << "one step over many periods";
}

TEST(RenewableItem, PaysEachPeriodOnceHoweverTheTimePasses) {
    enum class Way { Playing, Unfocused, Suspended, Closed };
    for (const Way way : {Way::Playing, Way::Unfocused, Way::Suspended, Way::Closed}) {
        SCOPED_TRACE(static_cast<int>(way));
        TestRenewable test;
        // Level 10 raises the maximum to 12, so that the limit cannot hide a period paid twice.
        test.Get().SetLevel(10);
        const ProfileDictionary saved = test.Save();
        Delay::SetPaused(way == Way::Unfocused || way == Way::Suspended);
        if (way == Way::Closed) test.Get().Unload();
        const int steps = way == Way::Suspended || way == Way::Closed ? 1 : 10;
        for (int i = 0; i < steps; ++i) test.CountAfter(1000 / steps);
        Delay::SetPaused(false);
        if (way == Way::Closed) test.Load(saved);
        EXPECT_EQ(test.CountAfter(1), 5);
        // 1001 seconds pay three periods, 2 + 3 = 5, and leave 101 seconds of the fourth, so 199
        // remain.
        EXPECT_EQ(test.Candy().TimerNext().SecondsLeft(), 199);
    }
}

TEST(RenewableItem, StartsANewPeriodWhenTheClockIsSetBack) {
    TestRenewable test;
    test.PassTime(-5000);
    test.Reload();
    EXPECT_EQ(test.CountAfter(299), 2);
    EXPECT_EQ(test.CountAfter(1), 3);
}

TEST(RenewableItem, NeverRefillsWithoutACooldown) {
    // A cooldown of 0 means no refill at all, not an instant one.
    TestRenewable test(0);
    test.Reload();
    EXPECT_EQ(test.CountAfter(1000), 2);
}

}  // namespace
}  // namespace Tolvar::SDK
