/*
 * Compares WallClock with the C library in several time zones, then with a time set by hand.
 */
#include "engine/time/WallClock.h"

#include <gtest/gtest.h>
#include <cstdlib>
#include <ctime>

using namespace Engine;

TEST(WallClock, ShowsLocalTimeInEveryZone) {
    const char* const before = std::getenv("TZ");
    // This is a copy because setenv may overwrite what getenv points to.
    const std::string zoneBefore = before != nullptr ? before : "";
    // The last one shifts its clocks by half an hour; one of the first two has summer now.
    for (const char* zone :
         {"CET-1CEST,M3.5.0,M10.5.0", "NZST-12NZDT,M9.5.0,M4.1.0", "LHST-10:30LHDT-11,J1/0,J365/25"}) {
        SCOPED_TRACE(zone);
        setenv("TZ", zone, 1);
        tzset();
        const WallTime now = WallClock::Now();
        const std::time_t seconds = std::time(nullptr);
        const std::tm local = *std::localtime(&seconds);
        EXPECT_NEAR(static_cast<double>(now.universal.UnixSeconds()), static_cast<double>(seconds), 2);
        EXPECT_EQ(now.daylightSaving, local.tm_isdst > 0);
        // The last zone is 11 hours ahead all year. Local adds a full hour for daylight saving, so
        // the offset kept beside it must be 10 hours, not the zone's own 10:30.
        EXPECT_EQ(now.Local().Seconds() - now.universal.Seconds(), local.tm_gmtoff);
    }
    // An empty TZ differs from an unset one, hence the test of the pointer and not of the copy.
    before != nullptr ? setenv("TZ", zoneBefore.c_str(), 1) : unsetenv("TZ");
    tzset();
}

TEST(WallClock, StandsWhereItIsPut) {
    const WallTime summer{DateTime::FromUnix(1000), 7200, true};
    WallClock::Set(summer);
    EXPECT_EQ(WallClock::Now().universal, DateTime::FromUnix(1000));
    EXPECT_EQ(WallClock::Now().Local(), DateTime::FromUnix(1000 + 7200 + 3600));
    WallClock::Reset();
    EXPECT_GT(WallClock::Now().universal, DateTime::FromUnix(1'700'000'000));
}
