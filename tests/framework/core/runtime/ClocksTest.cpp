/*
 * Checks the game's clock against a device clock that the tests move at will. A change made
 * through PassTime or WallClock::Set is followed by a Step, after which Clocks and Deadline are
 * read. The central rule is that setting the device back, or changing its zone, must not lengthen
 * a wait, even across a restart. Conversions and the display of durations are tested at the end.
 */
#include "core/runtime/Clocks.h"

#include <memory>

#include "core/runtime/Deadline.h"
#include "core/TestCore.h"

namespace Tolvar::SDK {
namespace {

TEST(Clocks, TicksOncePerFrameInWhichTheSecondChanged) {
    TestCore core;
    struct Counter : Object {
        void Count() { ++ticks; }
        int ticks = 0;
    };
    Owned<Counter> counter(new Counter);
    Clocks::OnTick.Add<&Counter::Count>(counter.Get());
    // The frames with 1 and 3600 seconds tick once each, however much time has passed. Going back
    // 7200 seconds neither ticks nor lowers the time, which stays at its highest value.
    for (const int64_t passed : {0, 1, 3600, -7200, 0}) {
        core.PassTime(passed);
        core.Step();
    }
    EXPECT_EQ(counter->ticks, 2);
    EXPECT_EQ(Clocks::time, 1'000'000 + 1 + 3600);
    EXPECT_EQ(Clocks::timeSienceStartup(), 1 + 3600);
}

// A wait of ten minutes, during which the device's clock changes, with and without a restart.
TEST(Clocks, WaitsNoLongerThanPlannedWhenTheClockIsSetBack) {
    constexpr int64_t Hour = 3600, Day = 24 * Hour, Noon = 1'000'000'000;
    struct Case {
        const char* name;
        int64_t back;
        WallTime before, after;  // only their zones count
    };
    for (const Case& c : {Case{"set back by an hour", Hour, {}, {}}, Case{"set back by a day", Day, {}, {}},
                          Case{"summer time ends", 0, {{}, Hour, true}, {{}, Hour, false}},
                          Case{"a flight west", 0, {{}, Hour, false}, {{}, -5 * Hour, false}}}) {
        for (const bool restarts : {false, true}) {
            SCOPED_TRACE(testing::Message() << c.name << (restarts ? ", with a restart" : ""));
            const auto at = [](const WallTime& zone, int64_t second) {
                WallClock::Set({DateTime::FromSeconds(second), zone.zoneOffset, zone.daylightSaving});
            };
            auto core = std::make_unique<TestCore>();
            at(c.before, Noon);
            core->Step();
            const int64_t end = Deadline::In(600).End();
            at(c.before, Noon + 60);
            core->Step();
            // The moment and the lead over universal time are noted before the core is destroyed.
            // They are what the new session needs to continue from.
            const DateTime universal = WallClock::Now().universal;
            const int64_t ahead = Clocks::AheadOfUniversal();
            if (restarts) {
                core.reset();
                core = std::make_unique<TestCore>();
            }
            at(c.after, Noon + 60 - c.back);
            core->Step();
            // The old moment is converted with the zone in force now, so a changed offset is not
            // mistaken for time that passed.
            if (restarts) Clocks::ContinueFrom(WallClock::Now().ToLocal(universal), ahead);
            // 60 of the 600 seconds are over, whatever happened to the clock.
            EXPECT_EQ(Deadline(end).SecondsLeft(), 540);
            at(c.after, Noon + 600 - c.back);
            core->Step();
            EXPECT_TRUE(Deadline(end).IsOver());
        }
    }
}

TEST(Clocks, KeepsLocalAndUnixTimeApart) {
    TestCore core;
    WallClock::Set({DateTime::FromUnix(1000), 2 * 3600, true});
    core.Step();
    EXPECT_EQ(Clocks::UnixTime(), 1000);
    // The zone's 2 hours and 1 hour of daylight saving add up to 3, while Unix time ignores both.
    EXPECT_EQ(Clocks::time, DateTime::UnixStart + 1000 + 3 * 3600);
    EXPECT_EQ(Clocks::ToTime(int64_t{1000}), Clocks::time);
    EXPECT_FLOAT_EQ(Clocks::tillTick(), 1);
}

TEST(Clocks, ShowsDurations) {
    struct Case {
        float seconds;
        const char* text;
        std::array<int, 4> digits;
    };
    // Below an hour the text shows minutes and seconds, from there on hours and minutes: 3725
    // seconds are 1:02, the last 5 dropped. The digits leave out whole days, so 25 hours give
    // 01:00 although the text says 25:00.
    for (const Case& c :
         {Case{0, "00:00", {0, 0, 0, 0}}, Case{59, "00:59", {0, 0, 5, 9}}, Case{600, "10:00", {1, 0, 0, 0}},
          Case{3600, "1:00", {0, 1, 0, 0}}, Case{3725, "1:02", {0, 1, 0, 2}}, Case{90000, "25:00", {0, 1, 0, 0}}}) {
        EXPECT_EQ(Clocks::SecToTimeWithoutLetters(c.seconds), c.text);
        EXPECT_EQ(Clocks::SecToArray(c.seconds), c.digits) << c.text;
    }
    const std::array hours{9, 21, 5};
    // The next hour must be later than the given one, so 21 wraps round to 5 and 5 leads to 9. The
    // list need not be sorted, and an empty one gives 5.
    EXPECT_EQ(Clocks::GetClosestHour(hours, 21), 5);
    EXPECT_EQ(Clocks::GetClosestHour(hours, 4), 5);
    EXPECT_EQ(Clocks::GetClosestHour(hours, 5), 9);
    EXPECT_EQ(Clocks::GetClosestHour({}, 12), 5);
}

}  // namespace
}  // namespace Tolvar::SDK
