#pragma once

#include "engine/time/DateTime.h"

namespace Engine {

/// A reading of the device's clock. Players can change that clock, so it may jump in either direction.
struct WallTime {
    DateTime universal;
    /// The offset of the zone's standard time from UTC, in seconds.
    int64_t zoneOffset = 0;
    bool daylightSaving = false;

    /// Returns the local time, including one hour of daylight saving when that applies.
    DateTime Local() const { return ToLocal(universal); }
    DateTime ToLocal(DateTime moment) const { return moment.PlusSeconds(zoneOffset + (daylightSaving ? 3600 : 0)); }
};

/// The real date and time. Tests and scripts can override it and advance it manually.
class WallClock {
public:
    static WallTime Now();
    /// Freezes the clock at `time` until the next Set or Reset.
    static void Set(const WallTime& time);
    /// Back to the device's own clock.
    static void Reset();
};

}  // namespace Engine
