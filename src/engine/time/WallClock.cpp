/*
 * Returns the time that was set or, if there is none, reads the system clock and the local time
 * zone.
 */
#include "engine/time/WallClock.h"

#include <chrono>
#include <ctime>

namespace Engine {

namespace {

constinit std::optional<WallTime> setTime;

WallTime ReadDevice() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, DateTime::TicksPerSecond>>;
    const auto sinceUnix = std::chrono::system_clock::now().time_since_epoch();
    WallTime time{{DateTime::FromUnix(0).ticks + std::chrono::duration_cast<Ticks>(sinceUnix).count()}};

    const std::time_t seconds = time.universal.UnixSeconds();
    std::tm local{};
    localtime_r(&seconds, &local);
    time.daylightSaving = local.tm_isdst > 0;
    // tm_gmtoff already includes daylight saving, but zoneOffset must not, as ToLocal adds that
    // hour itself. A summer offset of 7200 is stored as 3600.
    time.zoneOffset = local.tm_gmtoff - (time.daylightSaving ? 3600 : 0);
    return time;
}

}  // namespace

WallTime WallClock::Now() { return setTime ? *setTime : ReadDevice(); }
void WallClock::Set(const WallTime& time) { setTime = time; }
void WallClock::Reset() { setTime.reset(); }

}  // namespace Engine
